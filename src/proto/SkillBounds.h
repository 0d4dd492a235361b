#pragma once

#include <vector>

namespace proto::common {
class SkillBoundsList;
class SkillPrice;
} // namespace proto::common
namespace proto::main::dictionaryData {
class spell_Level;
}

namespace proto {

/// What a spell asks of the skills of a duelist, which stand in a list by id.
class SkillBounds {
public:
    static bool areMet(const common::SkillBoundsList& bounds, const std::vector<int>& skills);
    /// The first price that can't be paid; null when all can.
    static const common::SkillPrice* findLacking(const main::dictionaryData::spell_Level& level,
                                                 const std::vector<int>& skills);
};

} // namespace proto
