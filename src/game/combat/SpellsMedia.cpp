#include "game/combat/SpellsMedia.h"

#include "game/animation/AnimationManager.h"
#include "game/audio/SoundsManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"

#include <map>

namespace game::combat {

using animation::AnimationManager;

namespace {

void preloadSound(const std::string& soundKey) {
    if (!soundKey.empty())
        audio::SoundsManager::getInstance().preload(soundKey);
}

} // namespace

std::shared_ptr<const PreloadedAnimation> PreloadedAnimation::of(const std::string& dicLink, bool isUrgent) {
    static std::map<std::string, std::weak_ptr<const PreloadedAnimation>> known;
    if (dicLink.empty())
        return nullptr;
    auto& held = known[dicLink];
    if (auto animation = held.lock())
        return animation;
    AnimationManager::getInstance().preload(dicLink, isUrgent);
    const auto animation = std::make_shared<const PreloadedAnimation>(dicLink);
    held = animation;
    return animation;
}

PreloadedAnimation::~PreloadedAnimation() {
    AnimationManager::getInstance().unload(_dicLink);
}

bool SpellsMedia::addAnimation(const std::string& dicLink) {
    auto animation = PreloadedAnimation::of(dicLink);
    if (!animation)
        return false;
    _animations.push_back(std::move(animation));
    return true;
}

void SpellsMedia::add(const proto::main::dictionaryData::Spell& spell) {
    addAnimation(spell.animation());
    preloadSound(spell.sound_key());
    bool hasAny = false;
    for (const int effectId : spell.mod_effects())
        if (const auto effect = dic().getModifyingEffect(effectId)) {
            hasAny |= addAnimation(effect->animation());
            hasAny |= addAnimation(effect->combat_animation_picture());
            preloadSound(effect->sound());
        }
    for (const int effectId : spell.field_effects())
        if (const auto effect = dic().getFieldEffect(effectId)) {
            hasAny |= addAnimation(effect->animation());
            preloadSound(effect->sound());
        }
    if (hasAny)
        _spellsWithEffectAnimations.insert(spell.spell_id());
}

} // namespace game::combat
