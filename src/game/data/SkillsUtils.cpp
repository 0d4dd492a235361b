/*
 * Turns spells, effects, items and spell prices into lines of a value, a skill record and flags.
 * For a spell its own values come first, then those of its field effects, then its direct effects.
 * `Description` gathers these and drops repeats, so the first source to name a skill wins. Item
 * and price lines skip it and are filtered by their skill records.
 */
#include "game/data/SkillsUtils.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/Amounts.h"
#include "proto/dictionary/duel.pb.h"

#include <algorithm>
#include <set>

namespace game::data {

namespace records = proto::main::dictionaryData;

using proto::Amounts;

namespace {

// User skills with rules of their own.
constexpr int SKILL_HEALTH = 16;
constexpr int SKILL_PARALYSIS = 21; ///< In turns.
// Left out of effect lines only; items go by `is_visible()`.
const std::set<int> HIDDEN_SKILLS{22, 24};

constexpr int EFFECT_SKILL_DURATION = 1;

std::string turns() {
    return dic().getText("declensions.turns");
}

/// Collects lines, each skill once for each side.
class Description {
public:
    void addSpellSkills(const records::spell_Level& level) {
        for (const int id : {1, 5}) // Both in turns.
            if (const int value = Amounts::at(level.spell_skills(), id); value != 0)
                add({value, dic().getSpellSkill(id), turns()});
    }

    void addEffect(int effectId, int level) {
        const auto effect = dic().getModifyingEffect(effectId);
        // Levels count from 1, places from 0: levels 0 and 1 both read place 0, level 3 reads
        // place 2.
        const int place = std::max(level, 1) - 1;
        if (!effect || place >= effect->levels_size())
            return;
        const bool isOnSelf = effect->flags() & records::modifyingEffect::Flags::FLAG_SELF_TARGET;
        const auto& values = effect->levels(place);
        const int duration = Amounts::at(values.effect_skills(), EFFECT_SKILL_DURATION);
        // One duration line for effects on oneself and one for the rest. A zero duration is not
        // marked, so a later effect can still supply it.
        if (duration != 0 && _durations.insert(isOnSelf).second)
            add({duration, dic().getEffectSkill(EFFECT_SKILL_DURATION), turns()});
        // Absolute changes must go first: both calls share `_changes`, so a skill with both shows
        // the absolute one.
        addChanges(values.mod_effect_user_skills().mods(), isOnSelf, false);
        addChanges(values.mod_effect_user_skills().relative_mods(), isOnSelf, true);
    }

    Stats stats;

private:
    template <class List>
    void addChanges(const List& changes, bool isOnSelf, bool isRelative) {
        for (int id = 1; id <= int(changes.size()); ++id) {
            const int value = Amounts::at(changes, id);
            // The insert stands last, so a zero or hidden value does not use up the skill's turn.
            if (value == 0 || HIDDEN_SKILLS.contains(id) || !_changes.insert({id, isOnSelf}).second)
                continue;
            add({value, dic().getUserSkill(id), id == SKILL_PARALYSIS ? turns() : "", isRelative, true});
        }
    }
    void add(SkillStatData line) {
        // A skill that the dictionary lacks gives no line, as `SkillStatData` needs the record.
        if (line.skillDic)
            stats.push_back(std::move(line));
    }

    std::set<bool> _durations;
    std::set<std::pair<int, bool>> _changes;
};

} // namespace

std::string SkillsUtils::formatValue(int value, int skillId, bool isRelative, bool addSignPrefix) {
    if (skillId == SKILL_HEALTH)
        value = std::abs(value);
    // A minus comes from the number itself: -5 relative gives "-5%", and health of -30 gives "30".
    return (addSignPrefix && value > 0 ? "+" : "") + std::to_string(value) + (isRelative ? "%" : "");
}

Stats SkillsUtils::describeSpell(int spellId, int level) {
    const auto spell = dic().getSpell(spellId);
    const int place = std::max(level, 1) - 1;
    if (!spell || place >= spell->levels_size())
        return {};
    Description description;
    description.addSpellSkills(spell->levels(place));
    for (const int fieldEffectId : spell->field_effects())
        if (const auto fieldEffect = dic().getFieldEffect(fieldEffectId))
            for (const auto& modifier : fieldEffect->modifiers())
                description.addEffect(int(modifier.effect_id()), level);
    for (const int effectId : spell->mod_effects())
        description.addEffect(effectId, level);
    return description.stats;
}

Stats SkillsUtils::describeModifyingEffect(int effectId, int level) {
    Description description;
    description.addEffect(effectId, level);
    return description.stats;
}

Stats SkillsUtils::describeItem(
    const std::vector<int>& userAbsoluteModifiers, const std::vector<int>& userRelativeModifiers) {
    Stats stats;
    // Nothing is merged here: a skill with both kinds gets two lines, the absolute one first.
    // Relative values are also marked as modifiers.
    for (const bool isRelative : {false, true}) {
        const auto& modifiers = isRelative ? userRelativeModifiers : userAbsoluteModifiers;
        for (int id = 1; id <= int(modifiers.size()); ++id) {
            const auto skill = dic().getUserSkill(id);
            if (const int value = Amounts::at(modifiers, id); value != 0 && skill && skill->is_visible())
                stats.push_back({value, skill, "", isRelative, isRelative});
        }
    }
    return stats;
}

Stats SkillsUtils::getPriceForSpellLevel(const SpellLevel& level) {
    Stats stats;
    // Prices of 0 or less are left out.
    for (const auto& price : level.use_price_user_skills())
        if (const auto skill = dic().getUserSkill(price.skill_id()); skill && price.price() > 0)
            stats.push_back({price.price(), skill});
    return stats;
}

} // namespace game::data
