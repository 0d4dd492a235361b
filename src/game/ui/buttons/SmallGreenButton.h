#pragma once

#include "game/ui/buttons/BarButton.h"
#include "game/ui/text/GameTextField.h"

namespace game::ui {

class SmallGreenButton : public BarButton {
protected:
    SmallGreenButton() : BarButton("small_green_button", 300, 12, 10) {}
};

class SmallGreenTextButton : public SmallGreenButton {
public:
    void setTextKey(const std::string& key) { _textField->setTextKey(key); }

protected:
    SmallGreenTextButton() = default;
    void createChildren() override;

private:
    std::shared_ptr<GameTextField> _textField;
};

} // namespace game::ui
