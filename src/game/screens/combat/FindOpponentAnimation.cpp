#include "game/screens/combat/FindOpponentAnimation.h"

#include "display/Tween.h"
#include "game/ui/GameImage.h"

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;

void FindOpponentAnimation::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    for (auto* side : {&_upper, &_lower}) {
        *side = add<toolkit::TintImage>(ui::textureOf("matcher.locator_side"));
        (*side)->setTintColor(0xFF2244);
        (*side)->setTintAmount(1);
        (*side)->setPivotX((*side)->width() / 2);
        (*side)->setPivotY((*side)->height() / 2);
        (*side)->setVisible(false);
    }
    _upper->setFlipVertically(true);
}

void FindOpponentAnimation::setActive(bool isActive) {
    _isActive = isActive;
    if (isActive && !_isLooking)
        look();
}

void FindOpponentAnimation::look() {
    _isLooking = _isActive;
    for (const auto& side : {_upper, _lower}) {
        side->setVisible(_isActive);
        if (!_isActive)
            continue;
        side->setPosition(0, 0);
        side->setAlpha(1);
        auto& clock = FrameClock::game();
        clock.tween(side, TWEEN_TIME, TransitionFunctions::easeOut)
            .moveTo(0, side == _upper ? -TWEEN_DISTANCE : TWEEN_DISTANCE);
        clock.tween(side, TWEEN_TIME, TransitionFunctions::easeIn).fadeTo(0);
    }
    if (_isActive)
        FrameClock::game().delayCall({this, &FindOpponentAnimation::look}, TWEEN_TIME);
}

} // namespace game::screens
