/*
 * Turns a list of rewards into flags, sums, item lists and dictionary records. Readers walk the
 * entries in order, pick rewards by kind and take their numbers by place, counting from 1. What a
 * place means hangs on the kind: for plain resources the place is the resource id, for others the
 * first number is an item, a cult or a lock to look up. Refunds are read only by the readers that
 * loop over the entries themselves. Nothing is kept between calls.
 */
#include "game/data/RewardsUtils.h"

#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/Amounts.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/progress.pb.h"

#include <algorithm>
#include <set>

namespace game::data {

using proto::Amounts;
using proto::common::Reward;
using Kind = proto::common::reward::Id;

namespace {

/// The reward's number at a place that counts from 1; 0 when there is none.
int param(const Reward& reward, int place) {
    return Amounts::at(reward.params(), place);
}

/// One, when nothing else is said.
int countOfChests(const Reward& reward) {
    // Only a missing second number gives 1: {7} is one chest, {7, 3} three, and a written 0 stays
    // 0.
    return reward.params_size() > 1 ? param(reward, 2) : 1;
}

template <class Function>
void forEach(const RewardList& rewards, std::initializer_list<int> kinds, Function function) {
    // Hands over the reward without its refund, so a reader that needs both must loop over
    // `entries()` itself. The order of the list is kept.
    for (const auto& entry : rewards.entries())
        if (std::ranges::find(kinds, entry.reward->reward_id()) != kinds.end())
            function(*entry.reward);
}

/// Records that rewards of one kind name; those that the dictionary lacks are left out.
template <class Record, class Find>
std::vector<std::shared_ptr<const Record>> recordsOf(const RewardList& rewards, int kind, Find find) {
    std::vector<std::shared_ptr<const Record>> records;
    // Two rewards that name the same record give it twice.
    forEach(rewards, {kind}, [&](const Reward& reward) {
        if (const auto record = find(dic(), reward))
            records.push_back(record);
    });
    return records;
}

} // namespace

unsigned RewardsUtils::determineFlagsOfRewards(const RewardList& rewards) {
    static const std::set<int> STANDARD{Kind::RESOURCES, Kind::KNACK_POINTS, Kind::TALENT_POINTS, Kind::TROPHY_POINTS};
    static const std::set<int> ITEM{Kind::ARTIKULS, Kind::ARTIKULS_TO_SLOTS, Kind::GIVE_ARTIKUL_UNBOUNDED,
        Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED, Kind::GIVE_ARTIKUL_QUANTITY, Kind::GIVE_UNLOCKABLE_CONTAINER};
    unsigned flags = 0;
    for (const auto& [reward, refunded] : rewards.entries()) {
        // Also true for an empty list, so a reward without numbers sets no flag, just as {0, 0}
        // does not; {0, 5} counts.
        if (std::ranges::all_of(reward->params(), [](int value) { return value == 0; }))
            continue;
        const int kind = reward->reward_id();
        // A bool times a flag is the flag or 0, and flags gather over the whole list: resources
        // and an item together give 1 | 2 = 3.
        flags |= STANDARD.contains(kind) * FLAG_HAS_STANDARD_REWARD | ITEM.contains(kind) * FLAG_HAS_ITEM_REWARD |
                 (kind == Kind::INTERVAL_REWARD) * FLAG_HAS_INTERVAL_REWARD;
    }
    return flags;
}

int RewardsUtils::getSumOfFirstParamForReward(const RewardList& rewards, int rewardId) {
    int sum = 0;
    // Rewards {5} and {7} give 12; one without numbers adds 0.
    forEach(rewards, {rewardId}, [&](const Reward& reward) { sum += param(reward, 1); });
    return sum;
}

ResourcesData RewardsUtils::getResourcesData(const RewardList& rewards) {
    ResourcesData sum;
    forEach(rewards, {Kind::RESOURCES}, [&](const Reward& reward) { sum.addition(ResourcesData(reward.params())); });
    return sum;
}

ResourcesData RewardsUtils::getRefundResources(const RewardList& rewards) {
    ResourcesData sum;
    // Goes by the refund and not by the kind, so what was given back for any reward counts, even
    // when the refunded quantity is 0.
    for (const auto& [reward, refunded] : rewards.entries())
        if (refunded)
            sum.addition(ResourcesData(refunded->refund()));
    return sum;
}

std::vector<ResourceRewardData> RewardsUtils::getResources(const RewardList& rewards) {
    std::vector<ResourceRewardData> resources;
    forEach(rewards, {Kind::RESOURCES}, [&](const Reward& reward) {
        // The place is the resource id: {0, 5} means 5 of resource 2 and nothing of resource 1.
        for (int id = 1; id <= reward.params_size(); ++id)
            if (param(reward, id) != 0)
                resources.push_back({id, param(reward, id)});
    });
    // The negated quantity puts the larger amount first within one id. Amounts are not summed: 5
    // and 9 of resource 1 stay two entries, 9 before 5.
    std::ranges::sort(resources, {}, [](const auto& each) { return std::pair(each.resourceId, -each.quantity); });
    return resources;
}

std::vector<ResourceRangeData> RewardsUtils::getResourcesRange(const RewardList& rewards) {
    std::map<int, ResourceRangeData> ranges;
    // The first range of an id is stored as it comes, later ones are added to both ends: a fixed 5
    // and a random 1 to 10 give 6 - 15.
    const auto add = [&](int id, int min, int max) {
        const auto [known, isNew] = ranges.try_emplace(id, ResourceRangeData{id, min, max});
        if (isNew)
            return;
        auto& range = known->second;
        range.min += min;
        range.max += max;
        // Amounts that cancel out, such as 5 and then -5, leave no entry. The erase must stay
        // last, since `range` refers into the erased element.
        if (range.min == 0 && range.max == 0)
            ranges.erase(known);
    };
    forEach(rewards, {Kind::RESOURCES, Kind::RESOURCES_RANDOM_AMOUNT}, [&](const Reward& reward) {
        // Here the three numbers are id, least and largest amount, while a plain resource reward
        // has one amount per id and enters it as both ends.
        if (reward.reward_id() == Kind::RESOURCES_RANDOM_AMOUNT)
            add(param(reward, 1), param(reward, 2), param(reward, 3));
        else
            for (int id = 1; id <= reward.params_size(); ++id)
                if (const int amount = param(reward, id); amount != 0)
                    add(id, amount, amount);
    });
    // The map is ordered by id, so the result is too.
    std::vector<ResourceRangeData> sorted;
    for (const auto& [id, range] : ranges)
        sorted.push_back(range);
    return sorted;
}

std::vector<ItemQuantityRewardData> RewardsUtils::getItemQuantities(const RewardList& rewards) {
    std::vector<ItemQuantityRewardData> items;
    for (const auto& [reward, refunded] : rewards.entries()) {
        const auto add = [&, refund = refunded](int artikulId, int quantity) {
            items.push_back({artikulId, quantity, 0, {}});
            // Without a refunded quantity the line keeps 0 and empty resources, whatever the
            // refund message holds.
            if (refund && refund->quantity() > 0) {
                items.back().refundQuantity = refund->quantity();
                items.back().refundResources = ResourcesData(refund->refund());
            }
        };
        switch (reward->reward_id()) {
        // Each number is an item id of its own, so {10, 10} gives two lines of one piece, not one
        // line of two.
        case Kind::GIVE_ARTIKUL_UNBOUNDED:
            for (const int artikulId : reward->params())
                add(artikulId, 1);
            break;
        case Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED:
        case Kind::GIVE_ARTIKUL_QUANTITY:
            add(param(*reward, 1), param(*reward, 2));
            break;
        case Kind::GIVE_UNLOCKABLE_CONTAINER:
            add(param(*reward, 1), countOfChests(*reward));
            break;
        default:
            break;
        }
    }
    return items;
}

std::vector<std::shared_ptr<ItemData>> RewardsUtils::getItems(const RewardList& rewards) {
    std::vector<std::shared_ptr<ItemData>> items;
    /// `held`: of what can be stacked, one item stands for all of them.
    const auto add = [&](int artikulId, int held = 0) {
        items.push_back(ItemsUtils::generateItemDataFromArtikul(artikulId));
        // 0 stands for "no count given" and leaves the item as it was generated. For a stackable
        // item the durability field carries the size of the stack.
        if (held != 0 && items.back()->isStackable())
            items.back()->setCurrentDurab(held);
    };
    for (const auto& [reward, refunded] : rewards.entries()) {
        // Read before the kind is known; 0 when the reward has no numbers. The kinds that list
        // several ids do not use it.
        const int artikulId = param(*reward, 1);
        switch (reward->reward_id()) {
        case Kind::ARTIKULS:
        case Kind::GIVE_ARTIKUL_UNBOUNDED:
            for (const int id : reward->params())
                add(id);
            break;
        case Kind::GIVE_UNLOCKABLE_CONTAINER:
        case Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED: {
            const int count =
                reward->reward_id() == Kind::GIVE_UNLOCKABLE_CONTAINER ? countOfChests(*reward) : param(*reward, 2);
            // A count of 5 gives one item that holds 5 when it can be stacked, and five separate
            // items when it can't.
            if (ItemsUtils::isStackable(artikulId))
                add(artikulId, count);
            else
                for (int i = 0; i < count; ++i)
                    add(artikulId);
            break;
        }
        case Kind::ARTIKULS_TO_SLOTS:
            add(artikulId);
            break;
        case Kind::GIVE_ARTIKUL_QUANTITY:
            // The third number is the held count if there is one, else the second: {7, 2, 5} holds
            // 5, {7, 2} holds 2. Either way one item is added.
            add(artikulId, param(*reward, reward->params_size() > 2 ? 3 : 2));
            break;
        default:
            break;
        }
    }
    // The negated quality puts higher ids first, then types go upwards. The sort is stable, so
    // items equal in both keep the order of the rewards.
    std::ranges::stable_sort(items, {}, [](const auto& item) { return std::pair(-item->qualityId(), item->typeId()); });
    return items;
}

std::vector<IntervalRewardData> RewardsUtils::getIntervalRewards(const RewardList& rewards) {
    std::vector<IntervalRewardData> intervals;
    forEach(rewards, {Kind::INTERVAL_REWARD}, [&](const Reward& reward) {
        intervals.push_back({param(reward, 1), param(reward, 2)});
    });
    return intervals;
}

RewardsUtils::Records<proto::main::dictionaryData::Avatar> RewardsUtils::getSkins(const RewardList& rewards) {
    return recordsOf<proto::main::dictionaryData::Avatar>(
        rewards, Kind::GIVE_AVATAR_SKIN, [](auto& dic, const Reward& reward) {
            // Needs both numbers: the cult stands first, the gender second.
            return dic.getAvatarByCultAndGender(param(reward, 1), param(reward, 2));
        });
}

// The records are cults, found by the first number alone.
RewardsUtils::Records<proto::main::dictionaryData::Cult> RewardsUtils::getAvatars(const RewardList& rewards) {
    return recordsOf<proto::main::dictionaryData::Cult>(rewards, Kind::IMAGE_AND_ALL_ITEMS,
        [](auto& dic, const Reward& reward) { return dic.getCult(param(reward, 1)); });
}

RewardsUtils::Records<proto::main::dictionaryData::ContentLock> RewardsUtils::getContentLocks(
    const RewardList& rewards) {
    return recordsOf<proto::main::dictionaryData::ContentLock>(rewards, Kind::UNLOCK_CONTENT,
        [](auto& dic, const Reward& reward) { return dic.getContentLock(param(reward, 1)); });
}

} // namespace game::data
