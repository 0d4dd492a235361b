#pragma once

#include "game/ui/buttons/StateButton.h"
#include "toolkit/component/SmartImage.h"

namespace game::ui {

/// Closes a window or a hint.
class CloseButton : public StateButton {
protected:
    CloseButton()
        : CloseButton(
              Keys{"buttons.cloud_close.upstate", "buttons.cloud_close.mouseover", "buttons.cloud_close.pressed"}) {}
    explicit CloseButton(const Keys& keys) : StateButton(keys) {}
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

private:
    std::shared_ptr<toolkit::SmartImage> _bg;
};

class GemCloseButton : public CloseButton {
protected:
    GemCloseButton() : CloseButton({"gem_close_button", "gem_close_button.over", "gem_close_button.down"}) {}
};

} // namespace game::ui
