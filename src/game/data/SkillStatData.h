#pragma once

#include <memory>
#include <string>

namespace proto::main::dictionaryData {
class Skill;
}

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

} // namespace game::data
