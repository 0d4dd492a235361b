#include "game/ui/header/HeaderCounter.h"

#include "display/Tween.h"
#include "game/core/GameManagersController.h"

namespace game::ui {

using core::GameManagersController;
using display::FrameClock;

void HeaderCounter::initInstance() {
    HeaderCounterLayout::initInstance();
    GameManagersController::getInstance().addEventListener(
        GameManagersController::EVENT_ALL_MANAGERS_ACTIVATED, {this, &HeaderCounter::follow});
    update();
}

void HeaderCounter::setAutoUpdate(bool isFollowing) {
    _isFollowing = isFollowing;
    follow();
}

void HeaderCounter::follow() {
    if (_isFollowing)
        update();
}

void HeaderCounter::setButton(bool isButton) {
    plusImage->setVisible(isButton);
    setEnabled(isButton);
}

void HeaderCounter::setCount(int count) {
    if (std::exchange(_count, count) != count)
        valueField->setText(std::to_string(count));
}

void HeaderCounter::moveTo(int value) {
    FrameClock::game().removeTweens(this);
    if (_count == NOTHING_SHOWN || value == _count) {
        setCount(value);
        return;
    }
    const double seconds = std::min(0.5 + std::abs(double(value) - _count) / 10000, 1.5);
    FrameClock::game()
        .tween(this, seconds, display::TransitionFunctions::quadOut)
        .animate(&HeaderCounter::count, &HeaderCounter::setCount, value);
}

} // namespace game::ui
