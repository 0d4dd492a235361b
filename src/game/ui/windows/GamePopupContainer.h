#pragma once

#include "game/core/InputLock.h"
#include "toolkit/popup/PopupContainer.h"

namespace game::ui {

/// The base of the game's windows. While one waits for its pictures, the game takes no touches.
class GamePopupContainer : public toolkit::PopupContainer {
public:
    platform::Callback<void()> closeHandler; ///< The window has gone.

protected:
    GamePopupContainer() = default;
    void handleNotReadyForOpen() override;
    void handleReadyForOpen() override;
    void handleClose() override;
    void destroy() override;

    bool needShowWaitingScreenWhenNotReady = true;

private:
    core::InputLock _inputLock;
};

} // namespace game::ui
