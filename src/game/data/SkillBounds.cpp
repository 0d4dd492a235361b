/*
 * Compares a duelist's skill values, looked up by skill id, with what a spell demands.
 */
#include "game/data/SkillBounds.h"

#include "proto/Amounts.h"
#include "proto/dictionary/duel.pb.h"

namespace game::data {

bool SkillBounds::areMet(const proto::common::SkillBoundsList& bounds, const std::vector<int>& skills) {
    // Bounds are inclusive, an unset one does not limit, and an empty list is met.
    return std::ranges::all_of(bounds.absolute_bounds(), [&](const proto::common::SkillBound& bound) {
        const int value = proto::Amounts::at(skills, bound.skill_id());
        return (!bound.has_lower_bound() || value >= bound.lower_bound()) &&
               (!bound.has_upper_bound() || value <= bound.upper_bound());
    });
}

const proto::common::SkillPrice* SkillBounds::findLacking(
    const proto::main::dictionaryData::spell_Level& level, const std::vector<int>& skills) {
    // A value equal to the price is enough. The result points into `level` and must not outlive
    // it.
    for (const auto& price : level.use_price_user_skills()) {
        if (proto::Amounts::at(skills, price.skill_id()) < price.price())
            return &price;
    }
    return nullptr;
}

} // namespace game::data
