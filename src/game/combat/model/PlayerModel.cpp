#include "game/combat/model/PlayerModel.h"

#include "proto/Amounts.h"

#include <algorithm>

namespace game::combat {

using proto::Amounts;

int BasePlayerModel::getUserSkillValue(int skillId) const {
    return Amounts::at(_userSkills, skillId);
}

void BasePlayerModel::setPayingUser(bool isPaying) {
    if (std::exchange(_isPayingUser, isPaying) != isPaying)
        dispatchEventWith(IS_PAYING_USER_CHANGED);
}

void BasePlayerModel::changeSkills(const google::protobuf::RepeatedField<int>& delta) {
    Amounts::add(_userSkills, delta);
    if (!delta.empty())
        dispatchEventWith(USER_SKILLS_CHANGED);
}

void BasePlayerModel::applyChanges(const proto::combat::PlayerChanges& changes) {
    changeSkills(changes.delta_skills());
    _lastSkillActionFlags = changes.skill_action_flags();
}

std::vector<int> BasePlayerModel::takeOverSkills(const std::vector<int>& skills) {
    std::vector<int> different;
    for (int id = 1; id <= CombatSkills::PARALYSIS; ++id) {
        const int value = Amounts::at(skills, id);
        if (value == getUserSkillValue(id))
            continue;
        _userSkills.resize(std::max(_userSkills.size(), size_t(id)));
        _userSkills[size_t(id - 1)] = value;
        different.push_back(id);
    }
    if (!different.empty())
        dispatchEventWith(USER_SKILLS_CHANGED);
    return different;
}

void InstantPlayerModel::applyChanges(const proto::combat::PlayerChanges& changes) {
    BasePlayerModel::applyChanges(changes);
    _spells.applyChanges(changes.spell_changes());
    if (changes.current_skills().empty())
        _isSumMissing = true;
    else
        _toldSkills.emplace_back(changes.current_skills().begin(), changes.current_skills().end());
}

void InstantPlayerModel::takeOver(const InstantPlayerModel& truth) {
    takeOverSkills(truth.userSkills());
    _spells.takeOver(truth.spells());
}

std::vector<int> InstantPlayerModel::correctDesync() {
    const auto told = std::exchange(_toldSkills, {});
    if (std::exchange(_isSumMissing, false))
        return {}; // The others say nothing of what this change has brought.
    // An event lists its changes by their kinds: the latest need not come last.
    const bool isSound = std::ranges::any_of(told, [this](const auto& skills) {
        for (int id = 1; id <= CombatSkills::PARALYSIS; ++id)
            if (Amounts::at(skills, id) != getUserSkillValue(id))
                return false;
        return true;
    });
    return told.empty() || isSound ? std::vector<int>() : takeOverSkills(told.back());
}

LazyPlayerModel::LazyPlayerModel(const proto::combat::PlayerInfo& info, bool isLeftPlayer)
    : BasePlayerModel(info, isLeftPlayer), _longEffects(platform::create<LongEffectsModel>(info.long_effects())) {}

void LazyPlayerModel::destroy() {
    BasePlayerModel::destroy();
    _longEffects->dispose();
}

void LazyPlayerModel::applyChanges(const proto::combat::PlayerChanges& changes) {
    BasePlayerModel::applyChanges(changes);
    _longEffects->removeLongEffects(changes.removed_long_effect_ids());
    _longEffects->addLongEffects(changes.added_long_effects());
}

void LazyPlayerModel::applyTriggeredEffect(const proto::combat::TriggeredEffect& effect) {
    changeSkills(effect.delta_skills());
}

} // namespace game::combat
