#pragma once

#include "game/data/SkillStatData.h"

#include <string>
#include <vector>

namespace proto::main::dictionaryData {
class spell_Level;
}

namespace game::data {

using Stats = std::vector<SkillStatData>;

/// What skills, spells and effects say to the player. Lists of values go by the skills' ids.
class SkillsUtils {
public:
    using SpellLevel = proto::main::dictionaryData::spell_Level;

    /// "+5%". Health is always shown as an amount.
    static std::string formatValue(int value, int skillId, bool isRelative = false, bool addSignPrefix = false);

    /// What the spell does, each thing once.
    static Stats describeSpell(int spellId, int level);
    static Stats describeModifyingEffect(int effectId, int level);
    static Stats describeItem(
        const std::vector<int>& userAbsoluteModifiers, const std::vector<int>& userRelativeModifiers = {});
    static Stats getPriceForSpellLevel(const SpellLevel& level);
};

} // namespace game::data
