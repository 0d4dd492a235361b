#include "display/TouchProcessor.h"

#include "display/Stage.h"

#include <utility>

namespace display {

Point Touch::positionIn(const DisplayObject& space) const {
    return space.globalToLocal(position);
}

std::shared_ptr<DisplayObject> Touch::target() const {
    return _road.empty() ? nullptr : _road.front().lock();
}

bool Touch::involves(const DisplayObject& object) const {
    for (const auto& passed : _road)
        if (passed.lock().get() == &object)
            return true;
    return false;
}

void TouchProcessor::add(TouchPhase phase, Point position) {
    if (phase != TouchPhase::HOVER)
        _isDown = phase != TouchPhase::ENDED;
    _lastPosition = position;
    _steps.push_back({phase, position});
}

void TouchProcessor::process() {
    while (!_steps.empty()) { // A listener may add steps, or cancel the rest.
        const Step step = _steps.front();
        _steps.erase(_steps.begin());
        process(step);
    }
}

void TouchProcessor::process(const Step& step) {
    const bool isNewPlace = step.phase == TouchPhase::BEGAN || step.phase == TouchPhase::HOVER;
    if (isNewPlace) {
        begin(step);
    } else if (_touch) {
        _touch->phase = step.phase;
        _touch->position = step.position;
    } else {
        return; // It was cancelled: nobody knows of it any more.
    }
    dispatch();
    if (step.phase == TouchPhase::ENDED)
        _touch.reset();
}

void TouchProcessor::begin(const Step& step) {
    const auto former = std::exchange(_touch, std::make_shared<Touch>());
    if (former && former->phase == TouchPhase::HOVER && step.phase == TouchPhase::HOVER)
        _touch->isCancelled = former->isCancelled;
    _touch->phase = step.phase;
    _touch->position = step.position;
    for (auto* object = _stage.hitTest(step.position, true); object; object = object->parent())
        _touch->_road.push_back(std::static_pointer_cast<DisplayObject>(object->shared_from_this()));
    if (!former)
        return;

    // Those whom the touch has left are told so first.
    std::vector<std::shared_ptr<platform::EventDispatcher>> left;
    for (const auto& passed : former->_road)
        if (auto object = passed.lock(); object && !_touch->involves(*object))
            left.push_back(std::move(object));
    TouchEvent event(_touch);
    platform::EventDispatcher::dispatchAlong(left, event);
}

void TouchProcessor::dispatch() {
    const auto touch = _touch; // A listener may cancel it.
    TouchEvent before(touch, TouchEvent::BEFORE_TOUCH);
    _stage.dispatchEvent(before);
    std::vector<std::shared_ptr<platform::EventDispatcher>> road;
    for (const auto& passed : touch->_road)
        if (auto object = passed.lock())
            road.push_back(std::move(object));
    TouchEvent event(touch);
    platform::EventDispatcher::dispatchAlong(road, event);
}

void TouchProcessor::cancel() {
    _steps.clear();
    _isDown = false;
    if (!_touch || (_touch->phase != TouchPhase::BEGAN && _touch->phase != TouchPhase::MOVED))
        return;
    _touch->phase = TouchPhase::INTERRUPTED;
    _touch->isCancelled = true;
    dispatch();
    _touch.reset();
}

} // namespace display
