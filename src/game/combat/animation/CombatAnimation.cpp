/*
 * Lets touches pass through duel animations, and tells listeners of the end before removing the
 * view.
 */
#include "game/combat/animation/CombatAnimation.h"

namespace game::combat {

void CombatAnimation::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setTouchable(false);
}

void CombatAnimation::complete() {
    dispatchEventWith(COMPLETE);
    removeFromParent(true);
}

} // namespace game::combat
