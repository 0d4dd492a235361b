#include "game/combat/model/LongEffectsModel.h"

#include "corelib/Logger.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/Codec.h"

#include <algorithm>

namespace game::combat {

using corelib::Logger;
using proto::Codec;

namespace {

bool isKnown(const proto::combat::LongEffect& effect) {
    if (dic().getModifyingEffect(effect.effect_info().effect_id()))
        return true;
    Logger::logWarning(
        corelib::LogSource::ofClass<LongEffectsModel>(), "unknown effect is left out: " + Codec::toText(effect));
    return false;
}

} // namespace

LongEffectsModel::LongEffectsModel(const google::protobuf::RepeatedPtrField<proto::combat::LongEffect>& effects) {
    for (const auto& each : effects) {
        if (!isKnown(each))
            continue;
        const auto effect = std::make_shared<proto::combat::LongEffect>(each);
        _allEffectsById[effect->long_effect_id()] = effect;
        if (effect->turns_left() != 0)
            _effects.push_back(effect);
    }
}

LongEffectsModel::Effect LongEffectsModel::getEffectById(int longEffectId) const {
    const auto effect = _allEffectsById.find(longEffectId);
    return effect == _allEffectsById.end() ? nullptr : effect->second;
}

void LongEffectsModel::addLongEffects(const google::protobuf::RepeatedPtrField<proto::combat::LongEffect>& added) {
    Effects news;
    for (const auto& each : added) {
        if (!isKnown(each))
            continue;
        const auto effect = std::make_shared<proto::combat::LongEffect>(each);
        auto& known = _allEffectsById[effect->long_effect_id()];
        std::erase(_effects, known); // Told twice, it is there once.
        known = effect;
        _effects.push_back(effect);
        news.push_back(effect);
    }
    if (!news.empty())
        dispatchEventWith(EFFECTS_ADDED, false, news);
}

void LongEffectsModel::removeLongEffects(const google::protobuf::RepeatedField<int>& ids) {
    if (ids.empty())
        return;
    for (const int id : ids) {
        std::erase(_effects, getEffectById(id));
        _allEffectsById.erase(id);
    }
    dispatchEventWith(EFFECTS_REMOVED, false, std::vector<int>(ids.begin(), ids.end()));
}

void LongEffectsModel::changeLongEffect(const proto::combat::LongEffect& change) {
    Logger::logInfo(this, "changeLongEffect()", "change: " + Codec::toText(change));
    const auto known = _allEffectsById.find(change.long_effect_id());
    if (known == _allEffectsById.end()) {
        Logger::logWarning(this, "no such effect is known");
        return;
    }
    known->second->set_turns_left(change.turns_left());
    dispatchEventWith(EFFECT_CHANGED, false, Effect(known->second));
}

void LongEffectsModel::takeOver(const LongEffectsModel& truth) {
    google::protobuf::RepeatedField<int> gone;
    for (const auto& [id, effect] : _allEffectsById)
        if (!truth.getEffectById(id))
            gone.Add(id);
    removeLongEffects(gone);

    google::protobuf::RepeatedPtrField<proto::combat::LongEffect> added;
    for (const auto& [id, effect] : truth._allEffectsById) {
        const auto known = getEffectById(id);
        if (!known && effect->turns_left() != 0)
            *added.Add() = *effect;
        else if (known && known->turns_left() != effect->turns_left())
            changeLongEffect(*effect);
    }
    addLongEffects(added);
}

} // namespace game::combat
