#pragma once

#include "game/ui/text/GameTextField.h"
#include "game/ui/windows/FramedWindow.h"

namespace game::screens {

/// What a combat of the campaign ends with.
class PveMessageWindow : public ui::FramedWindow {
protected:
    explicit PveMessageWindow(std::string text) : _text(std::move(text)) {}
    void createChildren() override {
        FramedWindow::createChildren();
        const auto text = column->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_40_WHITE.centred());
        text->setWidth(TEXT_WIDTH);
        text->setText(_text);
    }

private:
    static constexpr double TEXT_WIDTH = 700;

    std::string _text;
};

} // namespace game::screens
