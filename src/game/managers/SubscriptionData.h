#pragma once

#include "game/data/ActiveSubscriptionData.h"

#include <memory>
#include <optional>
#include <vector>

namespace proto::main::dictionaryData {
class IntervalReward;
class IntervalRewardOption;
} // namespace proto::main::dictionaryData

namespace game::managers {

/// A subscription: how long the player still has it, and for how long it can be bought.
class SubscriptionData {
public:
    using RewardPtr = std::shared_ptr<const proto::main::dictionaryData::IntervalReward>;
    using OptionPtr = std::shared_ptr<const proto::main::dictionaryData::IntervalRewardOption>;

    static constexpr int PREMIUM_SUBSCRIPTION_ID = 46;

    explicit SubscriptionData(RewardPtr reward) : _intervalReward(std::move(reward)) {}

    const RewardPtr& intervalReward() const { return _intervalReward; }
    bool isPremium() const;
    /// In their order; empty when it is not on sale.
    const std::vector<OptionPtr>& intervalRewardOptions() const { return _intervalRewardOptions; }
    void addIntervalRewardOption(OptionPtr option);
    /// Null when the player does not have it.
    const corelib::CountdownData* activeCountdown() const { return _active ? &_active->expirationTimer : nullptr; }
    void setActiveSubscriptionData(const data::ActiveSubscriptionData& active) { _active = active; }

private:
    RewardPtr _intervalReward;
    std::vector<OptionPtr> _intervalRewardOptions;
    std::optional<data::ActiveSubscriptionData> _active;
};

} // namespace game::managers
