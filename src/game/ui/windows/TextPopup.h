#pragma once

#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::ui {

/// A short message in the middle that goes by itself.
class TextPopup : public LayoutPopupContainer {
protected:
    explicit TextPopup(std::string text) : _text(std::move(text)) { isModal = true; }
    void createChildren() override;
    void handleReadyForOpen() override;

private:
    std::string _text;
};

} // namespace game::ui
