#include "game/combat/field/HintPointerSwipe.h"

#include "display/Tween.h"

#include <cmath>

namespace game::combat {

using display::FrameClock;
using display::Point;
using display::TransitionFunctions;

namespace {

constexpr double DELAY = 0.1;
constexpr double SWIPE_SECONDS = 0.5;
constexpr double PAUSE_SECONDS = 0.5;

} // namespace

void HintPointerSwipe::startHintAnimationCells(const CellView& one, const CellView& other) {
    // Not where they are: the player may just be dragging one.
    const auto middleOf = [](const CellView& cell) {
        const Point home = cell.home();
        return cell.parent()->localToGlobal({home.x + CellView::HALF_SIZE, home.y + CellView::HALF_SIZE});
    };
    startHintAnimation(middleOf(one), middleOf(other));
}

void HintPointerSwipe::startHintAnimation(Point globalPoint1, Point globalPoint2) {
    const double dx = globalPoint2.x - globalPoint1.x;
    const double dy = globalPoint2.y - globalPoint1.y;
    if (std::abs(dy) > std::abs(dx) ? dy < 0 : dx < 0)
        std::swap(globalPoint1, globalPoint2);
    stopHintAnimation();
    show(globalPoint1);
    _from = globalToLocal(globalPoint1);
    _to = globalToLocal(globalPoint2);
    press();
}

void HintPointerSwipe::stopHintAnimation() {
    _next.stop();
    hide();
}

void HintPointerSwipe::press() {
    finger()->play({.state = "point_down", .completeCallback = {this, &HintPointerSwipe::swipe}});
}

void HintPointerSwipe::swipe() {
    finger()->play({.state = "down", .isLooped = true});
    FrameClock::game()
        .tween(finger(), SWIPE_SECONDS, TransitionFunctions::easeInOut)
        .delay(DELAY)
        .moveTo(_to.x, _to.y)
        .onComplete({this, &HintPointerSwipe::lift});
}

void HintPointerSwipe::lift() {
    finger()->play({.state = "point_up", .completeCallback = {this, &HintPointerSwipe::rest}});
}

void HintPointerSwipe::rest() {
    finger()->play({.state = "up", .isLooped = true});
    std::swap(_from, _to);
    _next = FrameClock::game().delayCall({this, &HintPointerSwipe::press}, PAUSE_SECONDS);
}

} // namespace game::combat
