#include "toolkit/component/groups/scrollable/VelocityScroller.h"

#include "display/Display.h"
#include "display/Tween.h"
#include "platform/Loop.h"
#include "toolkit/component/groups/scrollable/BaseScrollableGroup.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

#include <cmath>

namespace toolkit {

using display::Display;
using display::FrameClock;
using display::TouchPhase;

namespace {

constexpr double DELTA_DRAG_TO_START_SCROLLING = 10;
constexpr double VELOCITY_FADE_DURATION = 1 / 35.0; // Seconds for each root of a pixel a second.
constexpr double PIXELS_PER_WHEEL_TICK = 33;
constexpr double PIXELS_ON_SCROLLBAR_BUTTON_CLICK = 200;
constexpr double STEP_DURATION = 0.3;
constexpr double STANDSTILL = 0.0001;
constexpr double SLOW_STEP = 2; // Pixels a frame: one can read what goes by, and tap it.

// Where no control ever lies.
constexpr display::Point NOWHERE{-100'000, -100'000};

double now() {
    return double(platform::Loop::current().now()) / 1000;
}

} // namespace

void VelocityScroller::initInstance() {
    // On the whole stage: the finger goes on scrolling when it leaves the group. And ahead of the views: when it lifts,
    // they must know that it was no tap.
    if (auto* display = Display::current())
        display->stage().addEventListener(display::TouchEvent::BEFORE_TOUCH, {this, &VelocityScroller::handleTouch});
    corelib::MouseWheelController::registerListener(this);
}

void VelocityScroller::destroy() {
    corelib::MouseWheelController::unregisterListener(this);
    stop();
}

// --- Under the finger ---

void VelocityScroller::handleTouch(display::TouchEvent& event) {
    auto& touch = event.touch();
    _isMouseOver = touch.involves(_group);
    const auto position = [&] {
        const display::Point place = touch.positionIn(_group);
        return _axis == ScrollAxis::VERTICAL ? place.y : place.x;
    };
    switch (touch.phase) {
    case TouchPhase::BEGAN:
        _isDragging = _isScrolling = false; // Nobody may have told of the former one's end.
        if (!_isMouseOver || touch.isCancelled)
            return;
        // Who stops a list on the run does not mean the row that happens to be there.
        touch.isCancelled = std::abs(_lastStep) > SLOW_STEP;
        beginDrag(position());
        return;
    case TouchPhase::MOVED:
        if (_isDragging)
            drag(position());
        return;
    case TouchPhase::ENDED:
    case TouchPhase::INTERRUPTED:
        if (endDrag())
            touch.isCancelled = true;
        return;
    case TouchPhase::HOVER:
        return;
    }
}

void VelocityScroller::beginDrag(double position) {
    _lastPosition = position;
    _isDragging = true;
    _isScrolling = false;
    _accumulatedDragDelta = 0;
    reset();
}

void VelocityScroller::drag(double position) {
    const double delta = position - std::exchange(_lastPosition, position);
    if (_group.scrollable() && _group.needScrolling()) // What can't move takes no tap from its rows.
        scroll(delta);
    _velocityTracker.addPoint(now(), position);
}

void VelocityScroller::scroll(double delta) {
    if (!_isScrolling) {
        _accumulatedDragDelta += delta;
        if (std::abs(_accumulatedDragDelta) <= DELTA_DRAG_TO_START_SCROLLING)
            return;
        _isScrolling = true;
        // The control on which the finger came down lets go of it.
        if (auto* display = Display::current())
            display->touches().add(TouchPhase::HOVER, NOWHERE);
    }
    _group.setScrollOffset(_group.scrollOffset() + delta);
}

bool VelocityScroller::endDrag() {
    const bool hasScrolled = std::exchange(_isScrolling, false);
    _isDragging = false;
    if (hasScrolled)
        fling(_velocityTracker.getVelocity(now()));
    return hasScrolled;
}

// --- By itself ---

void VelocityScroller::fling(double velocity) {
    reset();
    _currentVelocity = velocity;
    if (std::abs(velocity) <= STANDSTILL)
        return;
    // On the clock before us: each frame moves by the velocity that it has by then.
    FrameClock::game()
        .tween(this, std::sqrt(std::abs(velocity)) * VELOCITY_FADE_DURATION, display::TransitionFunctions::easeOut)
        .animate(&VelocityScroller::currentVelocity, &VelocityScroller::setCurrentVelocity, 0)
        .onComplete({this, &VelocityScroller::stop});
    FrameClock::game().addFrameHandler({this, &VelocityScroller::advanceTime});
}

void VelocityScroller::advanceTime(double seconds) {
    const double former = _group.scrollOffset();
    _group.setScrollOffset(former + _currentVelocity * seconds);
    _lastStep = _group.scrollOffset() - former; // None at its end, though the velocity is still fading.
}

void VelocityScroller::handleWheel(int delta) {
    if (_isMouseOver)
        animateDelta(delta * PIXELS_PER_WHEEL_TICK);
}

void VelocityScroller::upButtonTriggered() {
    animateDelta(PIXELS_ON_SCROLLBAR_BUTTON_CLICK);
}

void VelocityScroller::downButtonTriggered() {
    animateDelta(-PIXELS_ON_SCROLLBAR_BUTTON_CLICK);
}

void VelocityScroller::animateDelta(double delta) {
    if (!_group.scrollable())
        return;
    // What the step before us has not done yet, we do too.
    const double target = std::trunc(_wheelTargetDelta - _wheelAnimationDelta + delta);
    stop();
    TooltipOrganizer::hideCurrentTooltip();
    _wheelTargetDelta = target;
    FrameClock::game()
        .tween(this, STEP_DURATION, display::TransitionFunctions::easeOut)
        .animate(&VelocityScroller::wheelAnimationDelta, &VelocityScroller::setWheelAnimationDelta, target)
        .onComplete({this, &VelocityScroller::stop});
}

void VelocityScroller::setWheelAnimationDelta(double delta) {
    const double step = delta - std::exchange(_wheelAnimationDelta, delta);
    _group.setScrollOffset(_group.scrollOffset() + step);
}

void VelocityScroller::stop() {
    _wheelTargetDelta = _wheelAnimationDelta = 0;
    _currentVelocity = _lastStep = 0;
    FrameClock::game().removeTweens(this);
    FrameClock::game().removeFrameHandler({this, &VelocityScroller::advanceTime});
}

void VelocityScroller::reset() {
    stop();
    _velocityTracker.reset();
}

} // namespace toolkit
