#include "game/combat/field/HintPointerShow.h"

#include "display/Tween.h"

namespace game::combat {

using display::FrameClock;
using display::TransitionFunctions;

namespace {

constexpr double OFFSET_DISTANCE = 20;

} // namespace

void HintPointerShow::startAnimationObject(const display::DisplayObject& object, bool flipY) {
    startAnimation(
        object.localToGlobal({object.width() / object.scaleX() / 2, flipY ? 0 : object.height() / object.scaleY()}),
        flipY);
}

void HintPointerShow::startAnimation(display::Point globalPoint, bool flipY) {
    show(globalPoint, flipY);
    finger()->play({.state = "up", .isLooped = true});
    const double edge = finger()->y();
    finger()->setY(edge + (flipY ? -OFFSET_DISTANCE : OFFSET_DISTANCE));
    FrameClock::game()
        .tween(finger(), 1, TransitionFunctions::easeInOut)
        .moveTo(finger()->x(), edge)
        .repeat(0)
        .reverse();
}

} // namespace game::combat
