/*
 * Keeps the current popup in a static pointer, which show() fills or reuses and hide() empties.
 * Calling show() again changes the text in place and starts the pulse anew. The popup holds an
 * input lock from initInstance() until destroy().
 */
#include "game/ui/windows/FatalErrorPopup.h"

#include "corelib/Logger.h"
#include "display/Image.h"
#include "display/Tween.h"
#include "game/core/Core.h"

namespace game::ui {

using core::Core;
using display::FrameClock;
using platform::create;

namespace {

constexpr double TEXT_Y = 100;

// Being local to the function, the pointer is made at the first call and doesn't depend on the
// order in which static objects are set up.
std::shared_ptr<FatalErrorPopup>& shownFatalError() {
    static std::shared_ptr<FatalErrorPopup> instance;
    return instance;
}

} // namespace

FatalErrorPopup::FatalErrorPopup() {
    isModal = true;
    showBg = true;
    bgAlpha = 1;
    canBeClosed = false;
    needShowWaitingScreenWhenNotReady = false;
}

void FatalErrorPopup::initInstance() {
    GamePopupContainer::initInstance();
    setSize(1720, 1080);
    setTouchable(false);
    _tf = add<GameTextField>(TextFormat{BitmapTextFormats::GOTHAM_MEDIUM_WHITE, 45, 0xFFFFFF, "center"});
    _tf->place(toolkit::Anchor::TOP, {.top = TEXT_Y});
    _waiting = Core::game().inputLocks().lock(true, true);
}

void FatalErrorPopup::destroy() {
    _waiting.release();
    GamePopupContainer::destroy();
}

void FatalErrorPopup::handleShown(display::DisplayObject* background) {
    // Corners 2 and 3 are the lower two; a background that isn't a Quad stays as it is.
    if (auto* quad = dynamic_cast<display::Quad*>(background))
        for (const int lowerCorner : {2, 3})
            quad->setCorner(lowerCorner, 0, 0.7);
}

void FatalErrorPopup::setText(const std::string& message) {
    corelib::Logger::logInfo(this, "show: " + message);
    auto& clock = FrameClock::application(); // It pulses between two sessions too.
    // The earlier pulse goes first and alpha returns to 1, or two tweens would pull at one field
    // and the new text could start half faded.
    clock.removeTweens(_tf.get());
    _tf->setText(message);
    _tf->setAlpha(1);
    clock.tween(_tf, 1).fadeTo(0.5).repeat(0).reverse();
}

void FatalErrorPopup::show(const std::string& message) {
    auto& popup = shownFatalError();
    // A popup that has been disposed of is replaced, not opened again.
    if (!popup || popup->isDisposed())
        popup = create<FatalErrorPopup>();
    popup->setText(message);
    popup->open();
}

void FatalErrorPopup::hide() {
    // The pointer is emptied before close(), so a show() during the closing makes a new popup, and
    // a second hide() does nothing.
    if (const auto popup = std::exchange(shownFatalError(), nullptr)) {
        // The constructor forbids closing, so this has to be lifted first.
        popup->canBeClosed = true;
        popup->close();
    }
}

} // namespace game::ui
