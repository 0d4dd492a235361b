#include "game/managers/SubscriptionData.h"

#include "proto/dictionary/offers.pb.h"

#include <algorithm>

namespace game::managers {

bool SubscriptionData::isPremium() const {
    return _intervalReward->item_id() == PREMIUM_SUBSCRIPTION_ID;
}

void SubscriptionData::addIntervalRewardOption(OptionPtr option) {
    const auto order = [](const OptionPtr& each) { return each->billing_option().sort_order(); };
    _intervalRewardOptions.insert(
        std::ranges::upper_bound(_intervalRewardOptions, order(option), {}, order), std::move(option));
}

} // namespace game::managers
