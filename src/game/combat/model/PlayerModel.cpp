#include "game/combat/model/PlayerModel.h"

#include "proto/Amounts.h"

namespace game::combat {

using proto::Amounts;

int BasePlayerModel::getUserSkillValue(int skillId) const {
    return Amounts::at(_userSkills, skillId);
}

void BasePlayerModel::setPayingUser(bool isPaying) {
    if (std::exchange(_isPayingUser, isPaying) != isPaying)
        dispatchEventWith(IS_PAYING_USER_CHANGED);
}

void BasePlayerModel::changeSkills(const google::protobuf::RepeatedField<int>& delta,
                                   const google::protobuf::RepeatedField<int>& current) {
    Amounts::add(_userSkills, delta);
    _currentServerSkills.assign(current.begin(), current.end());
    if (!delta.empty())
        dispatchEventWith(USER_SKILLS_CHANGED);
}

void BasePlayerModel::applyChanges(const proto::combat::PlayerChanges& changes) {
    changeSkills(changes.delta_skills(), changes.current_skills());
    _lastSkillActionFlags = changes.skill_action_flags();
}

std::vector<int> BasePlayerModel::correctDesync() {
    std::vector<int> different;
    for (int id = 1; id <= CombatSkills::PARALYSIS && !_currentServerSkills.empty(); ++id) {
        const int difference = Amounts::at(_currentServerSkills, id) - Amounts::at(_userSkills, id);
        if (difference == 0)
            continue;
        Amounts::add(_userSkills, id, difference);
        different.push_back(id);
    }
    if (!different.empty())
        dispatchEventWith(USER_SKILLS_CHANGED);
    return different;
}

void InstantPlayerModel::applyChanges(const proto::combat::PlayerChanges& changes) {
    BasePlayerModel::applyChanges(changes);
    _spells.applyChanges(changes.spell_changes());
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
    changeSkills(effect.delta_skills(), effect.current_skills());
}

} // namespace game::combat
