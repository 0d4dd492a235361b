#include "display/SoftKeyboardShift.h"

#include "display/TextInputField.h"
#include "platform/Numbers.h"

#include <algorithm>

namespace display {

namespace {

// The tap that closed the keyboard is not to press what has moved under it.
constexpr double RELEASE_SECONDS = 0.2;

} // namespace

void SoftKeyboardShift::initInstance() {
    _display->window().addEventListener(platform::Window::KEYBOARD_SHOWN, {this, &SoftKeyboardShift::handleShown});
    _display->window().addEventListener(platform::Window::KEYBOARD_HIDDEN, {this, &SoftKeyboardShift::handleHidden});
    _display->addEventListener(Display::FOCUS_CHANGED, {this, &SoftKeyboardShift::shift});
}

void SoftKeyboardShift::handleShown() {
    _isShown = true;
    shift();
}

void SoftKeyboardShift::shift() {
    const auto& field = _display->focus();
    if (!_isShown || !field)
        return;
    _release.stop();
    const Rectangle& port = _display->viewPort();
    const double centre = _display->toWindow(field->localToGlobal({0, field->height() / field->scaleY() / 2})).y;
    const int offset =
        std::clamp(platform::toInt(port.height / 4 - centre + port.y), platform::toInt(-port.height / 2), 0);
    moveTo(offset);
    _display->stage().setTouchable(false);
    _handler(centre, offset);
}

void SoftKeyboardShift::handleHidden() {
    _isShown = false;
    moveTo(0);
    _display->touches().cancel();
    _display->touches().add(TouchPhase::HOVER, {});
    _release =
        FrameClock::application().delayCall({this, [this] { _display->stage().setTouchable(true); }}, RELEASE_SECONDS);
}

void SoftKeyboardShift::moveTo(double offset) {
    Rectangle port = _display->viewPort();
    port.y = offset;
    _display->setViewPort(port);
}

} // namespace display
