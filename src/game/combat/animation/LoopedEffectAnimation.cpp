#include "game/combat/animation/LoopedEffectAnimation.h"

namespace game::combat {

void LoopedEffectAnimation::play() {
    animation()->start();
    if (animation()->hasState(STATE_BEGIN))
        animation()->playState(STATE_BEGIN, {this, [this] { animation()->playState(STATE_LOOP); }});
    else
        animation()->playState(STATE_LOOP);
}

void LoopedEffectAnimation::endAndDestroy() {
    if (isDisposed())
        return;
    if (animation() && animation()->hasState(STATE_END))
        animation()->playState(STATE_END, {this, [this] { removeFromParent(true); }});
    else
        removeFromParent(true);
}

} // namespace game::combat
