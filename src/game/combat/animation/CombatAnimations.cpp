/*
 * Looks up spells and effects in the dictionary and creates the animation that their entry calls
 * for. An art link comes first; without one, single spells and effects may get a simple animation
 * instead, while the looped kinds get none. Nothing is shown or placed here: that is left to the
 * caller, who must also expect null.
 */
#include "game/combat/animation/CombatAnimations.h"

#include "game/combat/animation/EffectAnimationSimple.h"
#include "game/combat/animation/SpellAnimationSimple.h"
#include "game/combat/model/CombatManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/main.pb.h"

namespace game::combat {

using EffectType = proto::combat::effectApplied::EffectType;
using SpellType = proto::main::SpellType;

std::shared_ptr<CombatAnimation> CombatAnimations::createSpellAnimation(
    const proto::combat::SpellKey& spellKey, bool alignLeft) {
    const auto spell = dic().getSpell(spellKey.spell_id());
    if (!spell)
        return nullptr;
    // Asked before the type, so a rune that has its own art is still seen.
    if (!spell->animation().empty())
        return platform::create<ArtAnimation>(spell->animation(), alignLeft);
    // Runes work unseen.
    if (spellKey.artikul_id() != 0 && spell->type_id() != SpellType::ST_RUNE)
        return platform::create<SpellAnimationSimple>(spellKey);
    // Reached without art by runes and by spells whose artikul_id is 0.
    return nullptr;
}

std::shared_ptr<CombatAnimation> CombatAnimations::createEffectAnimation(int effectType, int effectId, bool alignLeft) {
    // Stays empty for an unknown id and for other effect types too, so these end up in the same
    // place as an entry without art.
    std::string link;
    if (effectType == EffectType::MODIFYING_EFFECT) {
        if (const auto effect = dic().getModifyingEffect(effectId))
            link = effect->animation();
    } else if (effectType == EffectType::FIELD_EFFECT) {
        if (const auto effect = dic().getFieldEffect(effectId))
            link = effect->animation();
    }
    if (!link.empty())
        return platform::create<ArtAnimation>(link, alignLeft);
    // Effects without art are seen only while effects are being debugged.
    if (CombatManager::getInstance().debugEffects())
        return platform::create<EffectAnimationSimple>(effectType, effectId);
    return nullptr;
}

std::shared_ptr<LoopedEffectAnimation> CombatAnimations::createLongEffectAnimation(int effectId, bool alignLeft) {
    const auto effect = dic().getModifyingEffect(effectId);
    // Not the field that createEffectAnimation() reads: an effect may have a single animation, a
    // looped one, both or neither.
    if (!effect || effect->combat_animation_picture().empty())
        return nullptr;
    return platform::create<LoopedEffectAnimation>(effect->combat_animation_picture(), alignLeft);
}

std::shared_ptr<LoopedEffectAnimation> CombatAnimations::createDelayedSpellAnimation(int spellId, bool alignLeft) {
    const auto spell = dic().getSpell(spellId);
    // The same link as for the cast itself, here played as a loop. There is no simple animation to
    // fall back on.
    if (!spell || spell->animation().empty())
        return nullptr;
    return platform::create<LoopedEffectAnimation>(spell->animation(), alignLeft);
}

} // namespace game::combat
