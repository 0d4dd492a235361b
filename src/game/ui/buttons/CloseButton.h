#pragma once

#include "game/ui/buttons/StateButton.h"
#include "toolkit/component/SmartImage.h"

namespace game::ui {

/// Closes a window or a hint.
class CloseButton : public StateButton {
protected:
    CloseButton()
        : StateButton(
              Keys{"buttons.cloud_close.upstate", "buttons.cloud_close.mouseover", "buttons.cloud_close.pressed"}) {}
    explicit CloseButton(const std::string& art) : StateButton(art) {}
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

private:
    std::shared_ptr<toolkit::SmartImage> _bg;
};

class GemCloseButton : public CloseButton {
protected:
    GemCloseButton() : CloseButton("gem_close_button") {}
};

} // namespace game::ui
