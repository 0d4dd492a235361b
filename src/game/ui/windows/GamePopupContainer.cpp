/*
 * Locks input while a window isn't ready to open, and calls closeHandler when it closes.
 */
#include "game/ui/windows/GamePopupContainer.h"

#include "game/core/Core.h"

namespace game::ui {

void GamePopupContainer::handleNotReadyForOpen() {
    PopupContainer::handleNotReadyForOpen();
    _inputLock = core::Core::game().inputLocks().lock(needShowWaitingScreenWhenNotReady);
}

void GamePopupContainer::handleReadyForOpen() {
    PopupContainer::handleReadyForOpen();
    _inputLock.release();
}

void GamePopupContainer::handleClose() {
    PopupContainer::handleClose();
    // The field is emptied before the call, so a new handler set from inside the old one isn't
    // wiped.
    std::exchange(closeHandler, nullptr)();
}

void GamePopupContainer::destroy() {
    // A window may be destroyed while it still waits, and its lock mustn't outlast it.
    _inputLock.release();
    PopupContainer::destroy();
}

} // namespace game::ui
