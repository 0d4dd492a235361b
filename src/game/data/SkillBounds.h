#pragma once

#include <vector>

namespace proto::common {
class SkillBoundsList;
class SkillPrice;
} // namespace proto::common
namespace proto::main::dictionaryData {
class spell_Level;
}

namespace game::data {

/// What a spell asks of the skills of a duelist, which stand in a list by id.
class SkillBounds {
public:
    static bool areMet(const proto::common::SkillBoundsList& bounds, const std::vector<int>& skills);
    /// The first price that can't be paid; null when all can.
    static const proto::common::SkillPrice* findLacking(
        const proto::main::dictionaryData::spell_Level& level, const std::vector<int>& skills);
};

} // namespace game::data
