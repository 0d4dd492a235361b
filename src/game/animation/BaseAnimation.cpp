/*
 * Drives an animation by the ENTER_FRAME events of its own view or of the stage, which
 * `handleEnterFrame` passes on as seconds to `advanceTime`.
 */
#include "game/animation/BaseAnimation.h"

#include "display/Display.h"

namespace game::animation {

using display::DisplayObject;

void BaseAnimation::startTime(Runs when) {
    // A second start would otherwise leave two listeners on different sources, and time would run
    // twice.
    stopTime();
    // Without a display, ALWAYS falls back to the view.
    std::shared_ptr<DisplayObject> source = getView();
    if (const auto* display = display::Display::current(); display && when == Runs::ALWAYS)
        source = std::static_pointer_cast<DisplayObject>(display->stage().shared_from_this());
    source->addEventListener(DisplayObject::ENTER_FRAME, {this, &BaseAnimation::handleEnterFrame});
    _timeSource = source;
}

void BaseAnimation::stopTime() {
    if (const auto source = _timeSource.lock())
        source->removeEventListener(DisplayObject::ENTER_FRAME, {this, &BaseAnimation::handleEnterFrame});
    _timeSource.reset();
}

} // namespace game::animation
