#include "display/Tween.h"

#include "display/DisplayObject.h"

#include <algorithm>

namespace display {

Tween::Tween(platform::Object* target, double seconds, Transition transition)
    : _target(target), _holder(target->weak_from_this()), _transition(std::move(transition)), _seconds(seconds) {}

Tween& Tween::moveTo(double x, double y) {
    return animate(&DisplayObject::x, &DisplayObject::setX, x).animate(&DisplayObject::y, &DisplayObject::setY, y);
}

Tween& Tween::fadeTo(double alpha) {
    return animate(&DisplayObject::alpha, &DisplayObject::setAlpha, alpha);
}

Tween& Tween::scaleTo(double scale) {
    return animate(&DisplayObject::scaleX, &DisplayObject::setScaleX, scale)
        .animate(&DisplayObject::scaleY, &DisplayObject::setScaleY, scale);
}

Tween& Tween::rotateTo(double radians) {
    return animate(&DisplayObject::rotation, &DisplayObject::setRotation, radians);
}

Tween& Tween::delay(double seconds) {
    _begin = seconds;
    return *this;
}

Tween& Tween::repeat(int count, double pauseSeconds) {
    _runs = count;
    _pause = pauseSeconds;
    return *this;
}

Tween& Tween::reverse() {
    _isReversing = true;
    return *this;
}

Tween& Tween::onStart(platform::Callback<void()> handler) {
    _onStart = std::move(handler);
    return *this;
}

Tween& Tween::onUpdate(platform::Callback<void()> handler) {
    _onUpdate = std::move(handler);
    return *this;
}

Tween& Tween::onRepeat(platform::Callback<void()> handler) {
    _onRepeat = std::move(handler);
    return *this;
}

Tween& Tween::onComplete(platform::Callback<void()> handler) {
    _onComplete = std::move(handler);
    return *this;
}

Tween& Tween::add(std::unique_ptr<Property> property, double end) {
    property->end = end;
    _properties.push_back(std::move(property));
    return *this;
}

void Tween::advance(double seconds) {
    constexpr double ROUNDING = 1e-9; // Steps add up with an error that must not cost a frame.
    const auto holder = _holder.lock();
    _elapsed += seconds;
    while (!_isStopped) {
        if (!holder || holder->isDisposed()) {
            _isStopped = true;
            return;
        }
        const double time = _elapsed - _begin;
        if (time <= ROUNDING)
            return;
        if (_run == 0)
            start();
        const bool isRunOver = time + ROUNDING >= _seconds;
        step(isRunOver ? 1 : time / _seconds);
        _onUpdate();
        if (!isRunOver || _isStopped)
            return;
        if (_run == _runs) {
            _isStopped = true;
            _onComplete();
            return;
        }
        ++_run;
        _begin += _seconds + _pause;
        _onRepeat();
        if (_seconds + _pause <= 0)
            return;
    }
}

void Tween::start() {
    _run = 1;
    for (const auto& property : _properties)
        property->start = property->get();
    _onStart();
}

void Tween::step(double ratio) {
    const bool isBackward = _isReversing && _run % 2 == 0;
    const double way = _transition(isBackward ? 1 - ratio : ratio);
    for (const auto& property : _properties)
        property->set(way == 1 ? property->end : property->start + (property->end - property->start) * way);
}

} // namespace display
