#include "toolkit/component/groups/scrollable/VScrollbar.h"

#include "toolkit/buttons/ButtonComponent.h"

#include <algorithm>
#include <cmath>

namespace toolkit {

void VScrollbar::createChildren() {
    Group::createChildren();
    add<ScaleImage>(_bgTexture)->setHeightType(SizeType::FILL);
    addEnd(VerticalAlign::TOP, EVENT_SCROLL_UP_TRIGGERED);
    addEnd(VerticalAlign::BOTTOM, EVENT_SCROLL_DOWN_TRIGGERED);
    handle = add<SmartImage>(_handleTexture);
    handle->setHorizontalGravity(HorizontalAlign::CENTER);
}

void VScrollbar::addEnd(VerticalAlign gravity, std::string_view eventType) {
    const auto end = add<ButtonComponent>();
    end->setHeight(_endHeight);
    end->setWidthType(SizeType::FILL);
    end->setVerticalGravity(gravity);
    end->addEventListener(ButtonComponent::TRIGGERED, whileAlive([this, eventType](platform::Event& event) {
        event.stopPropagation();
        dispatchEventWith(eventType);
    }));
}

void VScrollbar::initInstance() {
    Group::initInstance();
    setWidth(_bgTexture->width());
    addEventListener(display::TouchEvent::TOUCH, {this, &VScrollbar::handleTouch});
}

void VScrollbar::updateFillSize() {
    Group::updateFillSize();
    setProgress(_progress);
}

void VScrollbar::setProgress(double progress) {
    _progress = std::clamp(progress, 0.0, 1.0);
    handle->setY(_endHeight + std::trunc((length() - handle->height() - 2 * _endHeight) * _progress));
}

void VScrollbar::handleTouch(display::TouchEvent& event) {
    auto* touch = event.touchOn(*this);
    if (!touch || touch->isCancelled) {
        _isPressed = false;
        return;
    }
    const double y = touch->positionIn(*this).y;
    if (touch->phase == display::TouchPhase::BEGAN)
        press(y);
    else if (_isPressed && touch->phase == display::TouchPhase::MOVED)
        follow(y);
    else if (_isPressed && touch->phase == display::TouchPhase::ENDED)
        _isPressed = false, touch->isCancelled = true;
}

void VScrollbar::press(double y) {
    if (y < _endHeight || y > length() - _endHeight)
        return; // The ends are buttons.
    _isPressed = true;
    follow(y);
}

void VScrollbar::follow(double y) {
    // The middle of the handle goes to the finger.
    const double first = _endHeight + handle->height() / 2;
    const double last = length() - first;
    setProgress(last == first ? 0 : (y - first) / (last - first));
    dispatchEventWith(CHANGE);
}

} // namespace toolkit
