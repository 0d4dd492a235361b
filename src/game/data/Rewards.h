#pragma once

#include "game/data/ItemData.h"

#include <string>
#include <vector>

namespace proto::common {
class Reward;
class RefundedReward;
} // namespace proto::common
namespace proto::main::dictionaryData {
class Avatar;
class ContentLock;
class Cult;
} // namespace proto::main::dictionaryData

namespace game::data {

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

/// A list of rewards as messages and records hold it, plain or with refunds.
class RewardList {
public:
    template <class List>
    RewardList(const List& rewards) {
        for (const auto& reward : rewards)
            add(reward);
    }

    struct Entry {
        const proto::common::Reward* reward;
        const proto::common::RefundedReward* refunded; ///< Null for a plain one.
    };
    const std::vector<Entry>& entries() const { return _entries; }

private:
    void add(const proto::common::Reward& reward) { _entries.push_back({&reward, nullptr}); }
    void add(const proto::common::RefundedReward& reward);

    std::vector<Entry> _entries;
};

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
