#include "proto/SkillBounds.h"

#include "proto/Amounts.h"
#include "proto/dictionary_records.pb.h"

namespace proto {

bool SkillBounds::areMet(const common::SkillBoundsList& bounds, const std::vector<int>& skills) {
    return std::ranges::all_of(bounds.absolute_bounds(), [&](const common::SkillBound& bound) {
        const int value = Amounts::at(skills, bound.skill_id());
        return (!bound.has_lower_bound() || value >= bound.lower_bound()) &&
               (!bound.has_upper_bound() || value <= bound.upper_bound());
    });
}

const common::SkillPrice* SkillBounds::findLacking(const main::dictionaryData::spell_Level& level,
                                                   const std::vector<int>& skills) {
    for (const auto& price : level.use_price_user_skills()) {
        if (Amounts::at(skills, price.skill_id()) < price.price())
            return &price;
    }
    return nullptr;
}

} // namespace proto
