#pragma once

#include "game/data/ItemData.h"
#include "game/data/RewardData.h"
#include "game/data/RewardList.h"

#include <vector>

namespace proto::main::dictionaryData {
class Avatar;
class ContentLock;
class Cult;
} // namespace proto::main::dictionaryData

namespace game::data {

/// Reads what rewards consist of. The numbers of a reward mean something else for each kind; kinds that a reader does
/// not know it skips.
class RewardsUtils {
public:
    template <class Record>
    using Records = std::vector<std::shared_ptr<const Record>>;

    static constexpr unsigned FLAG_HAS_STANDARD_REWARD = 1;
    static constexpr unsigned FLAG_HAS_ITEM_REWARD = 2;
    static constexpr unsigned FLAG_HAS_INTERVAL_REWARD = 4;
    static unsigned determineFlagsOfRewards(const RewardList& rewards);

    /// Rating points, tickets of the slot machine: kinds that are one number.
    static int getSumOfFirstParamForReward(const RewardList& rewards, int rewardId);

    /// All together.
    static ResourcesData getResourcesData(const RewardList& rewards);
    static ResourcesData getRefundResources(const RewardList& rewards);
    /// One by one, by resource; of one resource the largest first.
    static std::vector<ResourceRewardData> getResources(const RewardList& rewards);
    static std::vector<ResourceRangeData> getResourcesRange(const RewardList& rewards);

    static std::vector<ItemQuantityRewardData> getItemQuantities(const RewardList& rewards);
    /// The best first.
    static std::vector<std::shared_ptr<ItemData>> getItems(const RewardList& rewards);

    static std::vector<IntervalRewardData> getIntervalRewards(const RewardList& rewards);
    static Records<proto::main::dictionaryData::Avatar> getSkins(const RewardList& rewards);
    static Records<proto::main::dictionaryData::Cult> getAvatars(const RewardList& rewards);
    static Records<proto::main::dictionaryData::ContentLock> getContentLocks(const RewardList& rewards);
};

} // namespace game::data
