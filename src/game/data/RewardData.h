#pragma once

#include "game/core/ResourcesData.h"

#include <string>

namespace game::data {

using core::ResourcesData;

struct ResourceRewardData {
    int resourceId;
    int quantity;
    friend bool operator==(const ResourceRewardData&, const ResourceRewardData&) = default;
};

/// So much of a resource, or something between two amounts.
struct ResourceRangeData {
    int id;
    int min;
    int max;
    /// "6 - 15", "1.5K".
    std::string formatString(bool useShortForm = false) const;
    friend bool operator==(const ResourceRangeData&, const ResourceRangeData&) = default;
};

struct ItemQuantityRewardData {
    int artikulId;
    int itemQuantity;
    int refundQuantity = 0;        ///< Of these, so many could not be taken,
    ResourcesData refundResources; ///< and this was given instead.
};

/// A subscription for so many seconds.
struct IntervalRewardData {
    int itemId;
    int duration;
};

} // namespace game::data
