#pragma once

#include <memory>
#include <string>
#include <vector>

namespace proto::main::dictionaryData {
class Skill;
class spell_Level;
} // namespace proto::main::dictionaryData

namespace game::data {

/// One line of what somebody or something has: an icon, a value, a title.
class SkillStatData {
public:
    using SkillPtr = std::shared_ptr<const proto::main::dictionaryData::Skill>;

    int value;
    SkillPtr skillDic;
    std::string appendix = {}; ///< Three forms of a word that stands behind the value.
    bool isRelative = false;   ///< In percent.
    bool isModifier = false;   ///< A change rather than a value: it may look another way when it takes something away.

    int skillId() const;
    std::string title() const;
    /// A link.
    std::string iconKey() const;
    bool hasDeltaIcon() const;
    std::string formatValue() const;
};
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
    static Stats describeItem(const std::vector<int>& userAbsoluteModifiers,
                              const std::vector<int>& userRelativeModifiers = {});
    static Stats getPriceForSpellLevel(const SpellLevel& level);
};

/// A spell of an avatar, and the card that makes it stronger.
struct AvatarSpellData {
    int spellId;
    int artikulId;
};

class SpellsUtils {
public:
    /// In the order in which they are shown.
    static std::vector<AvatarSpellData> getUpgradableAvatarSpellsData(int cultId);
};

} // namespace game::data
