#include "game/combat/animation/AnimationData.h"

#include "proto/Codec.h"

namespace game::combat {

namespace {

std::string sideAndSource(const BaseAnimationData& data) {
    return std::string(", showOnLeftPlayer:") + (data.showOnLeftPlayer ? "true" : "false") +
           ", source:" + data.source();
}

} // namespace

std::string AnimationSpellData::toString() const {
    return "[AnimationSpellData] spellKey:" + proto::Codec::toText(spellKey) + sideAndSource(*this);
}

std::string AnimationEffectData::toString() const {
    return "[AnimationEffectData] effectId:" + std::to_string(effectApplied.effect_id()) +
           ", effectType:" + std::to_string(effectApplied.effect_type()) + sideAndSource(*this);
}

} // namespace game::combat
