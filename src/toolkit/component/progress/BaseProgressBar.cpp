#include "toolkit/component/progress/BaseProgressBar.h"

#include "display/Tween.h"

#include <algorithm>
#include <cmath>

namespace toolkit {

using display::FrameClock;
using display::Rectangle;

namespace {

constexpr double SHADOW_WIDTH = 50;
constexpr double SHADOW_ALPHA = 0.4;

} // namespace

void BaseProgressBar::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    const auto background = createBgBar();
    _line = createLineBar();
    if (background) {
        addChild(background);
        _line->setPosition(std::trunc((background->width() - _line->width()) / 2),
            std::trunc((background->height() - _line->height()) / 2));
    }
    const auto& larger = background ? background : _line;
    setOriginalSize(larger->width(), larger->height());
    if (_hasShadow) {
        _shadow = add<display::Quad>(SHADOW_WIDTH, _line->height(), 0u);
        _shadow->setY(_line->y());
    }
    addChild(_line);
    _maskQuad = platform::create<display::Quad>(0.0, 0.0);
    _line->setMask(_maskQuad);
}

void BaseProgressBar::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setFromLeftToRight(_isFromLeft);
}

void BaseProgressBar::setFromLeftToRight(bool is) {
    _isFromLeft = is;
    if (_shadow)
        for (const int corner : {0, 1, 2, 3}) // Darkest beside the line.
            _shadow->setCorner(corner, 0, (corner % 2 == 0) == is ? SHADOW_ALPHA : 0);
    display();
}

void BaseProgressBar::setWidth(double width) {
    SmartDisplayObjectContainer::setWidth(width);
    updateWidth();
    display();
}

void BaseProgressBar::handleSizeUpdated() {
    SmartDisplayObjectContainer::handleSizeUpdated();
    updateWidth();
    display();
}

void BaseProgressBar::setDisplayedValue(double value) {
    _displayedValue = value;
    display();
    valueUpdatedCallback(value);
}

double BaseProgressBar::lineOffsetX() const {
    return _line->width() * (_isFromLeft ? _progress : 1 - _progress);
}

void BaseProgressBar::display() {
    const double range = maximum - minimum;
    _progress = range == 0 ? 0 : std::clamp((_displayedValue - minimum) / range, 0.0, 1.0);
    const double length = _line->width();
    const double reached = length * _progress;
    const Rectangle seen{_isFromLeft ? 0 : length - reached, 0, reached, _line->height()};
    _line->setVisible(!seen.isEmpty());
    _maskQuad->setX(seen.x);
    _maskQuad->resize(seen.width, seen.height);
    if (!_shadow)
        return;
    _shadow->setVisible(!seen.isEmpty());
    const double room = _isFromLeft ? length - reached : seen.x;
    const double shadowWidth = std::min(SHADOW_WIDTH, room);
    _shadow->resize(shadowWidth, _line->height());
    _shadow->setX(_line->x() + (_isFromLeft ? reached : seen.x - shadowWidth));
}

void BaseProgressBar::moveTo(double value, double seconds, double delaySeconds) {
    _currentValue = value;
    FrameClock::game().removeTweens(this);
    if (seconds > 0) {
        FrameClock::game()
            .tween(this, seconds, display::TransitionFunctions::easeInOut)
            .animate(&BaseProgressBar::displayedValue, &BaseProgressBar::setDisplayedValue, value)
            .delay(delaySeconds)
            .onComplete({this, &BaseProgressBar::completeMoving});
    } else {
        setDisplayedValue(value);
        completeMoving();
    }
}

void BaseProgressBar::completeMoving() {
    moveCompleteHandler();
}

} // namespace toolkit
