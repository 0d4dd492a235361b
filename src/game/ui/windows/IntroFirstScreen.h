#pragma once

#include "display/TouchEvent.h"
#include "game/core/InputLock.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/popup/PopupContainer.h"

namespace game::ui {

/// The first that a new player sees: a sentence on black, until he taps. Then it fades away over what was opened below.
class IntroFirstScreen : public toolkit::PopupContainer {
public:
    /// Opens it; calls when the player has read.
    void show(platform::Callback<void()> passed);

protected:
    IntroFirstScreen() = default;
    void createChildren() override;
    void initInstance() override;
    void handleReadyForOpen() override;
    void handleShown(display::DisplayObject* background) override { _background = background; }

private:
    void fadeIn();
    void inviteToTap();
    void handleTouch(display::TouchEvent& event);
    void pass();

    std::shared_ptr<GameTextField> _centralText;
    std::shared_ptr<GameTextField> _description;
    display::DisplayObject* _background = nullptr;
    platform::Callback<void()> _passed;
    core::InputLock _reading; ///< What lies below may load meanwhile, unseen.
};

} // namespace game::ui
