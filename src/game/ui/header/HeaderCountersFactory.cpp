#include "game/ui/header/HeaderCountersFactory.h"

#include "game/ui/header/HeaderData.h"
#include "game/ui/header/RatingCounter.h"
#include "game/ui/header/ResourceCounter.h"
#include "platform/Error.h"

#include <map>

namespace game::ui {

std::shared_ptr<HeaderCounter> createHeaderCounter(std::string_view type) {
    static const std::map<std::string_view, int> RESOURCES{
        {HeaderCounterTypes::COINS, 1},
        {HeaderCounterTypes::DIAMONDS, 2},
        {HeaderCounterTypes::SHATTERS, 7},
        {HeaderCounterTypes::MARKS, 8},
        {HeaderCounterTypes::ONYXES, 9},
        {HeaderCounterTypes::PET_FOOD, 10},
        {HeaderCounterTypes::SNOWFLAKES, 11},
    };
    if (type == HeaderCounterTypes::RATING)
        return platform::create<RatingCounter>();
    const auto resource = RESOURCES.find(type);
    if (resource == RESOURCES.end())
        throw platform::Error("Unknown header counter type " + std::string(type));
    return platform::create<ResourceCounter>(resource->second);
}

} // namespace game::ui
