#include "game/combat/model/SpellModel.h"

#include "corelib/Logger.h"
#include "game/data/SkillBounds.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/Amounts.h"
#include "proto/Codec.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using data::SkillBounds;
using proto::combat::SpellSkills;
namespace dictionaryData = proto::main::dictionaryData;

int SpellModel::spellSkill(int skillId) const {
    return proto::Amounts::at(_spell.spell_skills(), skillId);
}

int SpellModel::cooldownTurnsLeft() const {
    return spellSkill(SpellSkills::SS_CURR_COOLDOWN);
}

void SpellModel::applyChanges(const proto::combat::playerChanges::SpellChanges& changes) {
    auto spell = _spell;
    if (changes.has_cast_count())
        spell.set_cast_count(changes.cast_count());
    *spell.mutable_effects() = changes.effects();
    proto::Amounts::add(*spell.mutable_spell_skills(), changes.spell_skills());
    takeOver(std::move(spell));
    corelib::Logger::logInfo(this, "applyChanges()", proto::Codec::toText(changes));
}

void SpellModel::takeOver(proto::combat::playerInfo::Spell spell) {
    const int formerCount = std::exchange(_spell, std::move(spell)).cast_count();
    updateState();
    if (castCount() != formerCount) // With a potion less the others are as ready as they were.
        dispatchEventWith(SPELL_CHANGED);
}

void SpellModel::updateByPlayersSkills(const std::vector<int>& ownSkills, const std::vector<int>& opponentSkills) {
    const auto& spellLevel = _spellDic->levels(level() - 1);
    const bool isBoundToSelf = _spellDic->flags() & dictionaryData::spell::Flags::FLAG_SELF_USER_SKILL_BOUND;
    _areBoundsValid = SkillBounds::areMet(spellLevel.user_skill_bounds(), isBoundToSelf ? ownSkills : opponentSkills);

    const auto* lacking = SkillBounds::findLacking(spellLevel, ownSkills);
    _notEnoughUserSkillId = lacking ? lacking->skill_id() : 0;
    if (lacking)
        _requiredSkillCount = lacking->price();

    chooseFieldTemplate(ownSkills, opponentSkills);
    updateState();
}

void SpellModel::chooseFieldTemplate(const std::vector<int>& ownSkills, const std::vector<int>& opponentSkills) {
    for (const int effectId : _spellDic->field_effects()) {
        const auto effect = dic().getFieldEffect(effectId);
        if (!effect || effect->field_template().empty())
            continue;
        const bool isBoundToSelf = effect->flags() & dictionaryData::fieldEffect::Flags::FLAG_SELF_USER_SKILL_BOUND;
        if (!SkillBounds::areMet(effect->user_skill_bounds(), isBoundToSelf ? ownSkills : opponentSkills))
            continue;
        if (_fieldTemplateData && _fieldTemplateData->effectId == effectId)
            return;
        std::vector<Position> points;
        for (const auto& point : effect->field_template())
            points.push_back(Position::of(point));
        _fieldTemplateData =
            std::make_shared<FieldTemplateData>(FieldTemplateData{_spellDic->spell_id(), effectId, std::move(points)});
        return;
    }
    _fieldTemplateData = nullptr;
}

void SpellModel::updateState() {
    if (_type == TYPE_RUNE) // The server casts them; they are always ready.
        return;
    const State state = spellSkill(SpellSkills::SS_SILENCE) > 0 ? STATE_SILENCE
                        : cooldownTurnsLeft() > 0               ? STATE_COOLDOWN
                        : !_areBoundsValid                      ? STATE_OUT_OF_BOUNDS
                        : _notEnoughUserSkillId > 0             ? STATE_NOT_ENOUGH_USER_SKILLS
                                                                : STATE_ACTIVE;
    // While it stays the same, the turns or the skill that is missing may be others.
    if (std::exchange(_state, state) != state || state == STATE_COOLDOWN || state == STATE_NOT_ENOUGH_USER_SKILLS)
        dispatchEventWith(SPELL_CHANGED);
}

} // namespace game::combat
