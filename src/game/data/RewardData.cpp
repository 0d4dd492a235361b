/*
 * Writes a range of amounts as text; equal ends collapse into one number, so 6 and 6 give "6".
 */
#include "game/data/RewardData.h"

#include "corelib/StringUtil.h"

namespace game::data {

std::string ResourceRangeData::formatString(bool useShortForm) const {
    const auto format = [&](int amount) {
        return useShortForm ? corelib::StringUtil::getShortNumberString(amount) : std::to_string(amount);
    };
    return min == max ? format(min) : format(min) + " - " + format(max);
}

} // namespace game::data
