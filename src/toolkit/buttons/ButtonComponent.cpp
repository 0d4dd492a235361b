#include "toolkit/buttons/ButtonComponent.h"

#include "display/Stage.h"

namespace toolkit {

using display::Point;
using display::Rectangle;
using display::TouchPhase;

double ButtonComponent::maxDragDist = 10;
std::function<void(const std::string&)> ButtonComponent::playSoundCallback;
std::string ButtonComponent::defaultSoundKeyWhenDown;
std::string ButtonComponent::defaultSoundKeyWhenDisabled;

void ButtonComponent::initInstance() {
    Group::initInstance();
    addEventListener(display::TouchEvent::TOUCH, {this, &ButtonComponent::handleTouch});
}

void ButtonComponent::setEnabled(bool isEnabled) {
    if (std::exchange(_isEnabled, isEnabled) != isEnabled && !isEnabled)
        handleOut();
}

display::DisplayObject* ButtonComponent::hitTest(Point local, bool isForTouch) {
    if (isForTouch && (!visible() || !touchable()))
        return nullptr;
    const bool isHit = _hitArea ? _hitArea->contains(local) : containsPoint(local);
    return isHit ? this : nullptr;
}

Rectangle ButtonComponent::bounds(const display::DisplayObject* target) const {
    const Rectangle own = _hitArea.value_or(Rectangle{0, 0, width(), height()});
    if (own.width == 0 && own.height == 0)
        return Group::bounds(target);
    if (!target || target == this)
        return own;
    const Point corner = target == parent() ? Point{own.x + x(), own.y + y()} : matrixTo(target).apply({own.x, own.y});
    return {corner.x, corner.y, own.width, own.height};
}

void ButtonComponent::handleTouch(display::TouchEvent& event) {
    auto* touch = event.touchOn(*this);
    if (!touch || touch->isCancelled) {
        release();
        return;
    }
    const bool hasEnded = touch->phase == TouchPhase::ENDED;
    if (!checkEnabled()) {
        if (hasEnded) {
            playSound(defaultSoundKeyWhenDisabled);
            release(); // It may have been disabled under the finger: the next tap is another one.
        }
        return;
    }
    if (_isPressed && hasEnded) {
        touch->isCancelled = true; // Used up: those who hold us handle the same touch after us.
        release();                 // The finger is gone; a mouse hovers anew at once.
        handleTriggered();
        return;
    }
    if (!_isPressed && (touch->phase == TouchPhase::HOVER || touch->phase == TouchPhase::BEGAN)) {
        if (!_isOver)
            handleOver();
        if (touch->phase == TouchPhase::BEGAN)
            handleDown(touch->position);
    }
    if (touch->phase == TouchPhase::MOVED)
        handleMoved(touch->position);
}

void ButtonComponent::release() {
    if (_isOver)
        handleOut();
    if (_isPressed)
        handleUp();
}

void ButtonComponent::handleMoved(Point onStage) {
    const bool isInside = (_isPressed ? _dragBounds : _pressBounds).contains(onStage);
    if (_isPressed && !isInside) {
        handleUp();
        if (_isOver)
            handleOut();
    } else if (!_isPressed && isInside) {
        if (!_isOver)
            handleOver();
        handleDown(onStage);
    }
}

void ButtonComponent::handleDown(Point) {
    _isPressed = true;
    _pressBounds = matrixTo(stage()).bounds(touchArea());
    _dragBounds = {_pressBounds.x - maxDragDist, _pressBounds.y - maxDragDist, _pressBounds.width + 2 * maxDragDist,
        _pressBounds.height + 2 * maxDragDist};
    playSound(defaultSoundKeyWhenDown);
}

void ButtonComponent::handleTriggered() {
    playSound(customSoundKeyWhenTriggered);
    dispatchRequiredEvent();
}

void ButtonComponent::playSound(const std::string& key) {
    if (!key.empty() && playSoundCallback)
        playSoundCallback(key);
}

} // namespace toolkit
