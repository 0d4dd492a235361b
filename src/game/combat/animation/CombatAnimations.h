#pragma once

#include "game/combat/animation/LoopedEffectAnimation.h"
#include "proto/combat.pb.h"

namespace game::combat {

/// Knows from the dictionary which animation belongs to what happens in a duel. Null: none does.
class CombatAnimations {
public:
    CombatAnimations() = delete;

    static std::shared_ptr<CombatAnimation> createSpellAnimation(
        const proto::combat::SpellKey& spellKey, bool alignLeft);
    static std::shared_ptr<CombatAnimation> createEffectAnimation(int effectType, int effectId, bool alignLeft);
    static std::shared_ptr<LoopedEffectAnimation> createLongEffectAnimation(int effectId, bool alignLeft);
    static std::shared_ptr<LoopedEffectAnimation> createDelayedSpellAnimation(int spellId, bool alignLeft);
};

} // namespace game::combat
