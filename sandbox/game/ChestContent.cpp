#include "sandbox/game/ChestContent.h"

#include "platform/Random.h"
#include "proto/Dictionary.h"
#include "sandbox/game/Artikuls.h"

#include <algorithm>

namespace sandbox::game {

namespace {

using platform::Random;
using proto::Amounts;
using Kind = proto::common::reward::Id;
using Types = proto::items::ItemTypes;

constexpr int BEST_QUALITY = 4;

proto::common::RefundedReward rewardOf(int kind, const std::vector<int>& params) {
    proto::common::RefundedReward reward;
    reward.mutable_reward()->set_reward_id(kind);
    reward.mutable_reward()->mutable_params()->Add(params.begin(), params.end());
    return reward;
}

/// Nothing when it brings something else than things.
Needs::Copies copiesIn(const proto::common::Reward& reward) {
    return reward.reward_id() == Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED
               ? Needs::Copies{Amounts::at(reward.params(), 1), Amounts::at(reward.params(), 2)}
               : Needs::Copies();
}

} // namespace

ChestContent::Rewards ChestContent::open(const Container& container) {
    if (container.roll_rewards_size() > 0) {
        addRolled(container);
    } else {
        addResources(container);
        if (Random::below(2) == 0)
            addPotion(); // On top of the cards that are promised.
        addThings(container);
    }
    for (auto& reward : _rewards) {
        const auto copies = copiesIn(reward.reward());
        const auto refund = _needs.refundFor(copies);
        if (refund.empty())
            continue;
        reward.mutable_refund()->Add(refund.begin(), refund.end());
        reward.set_quantity(copies.count);
    }
    return _rewards;
}

void ChestContent::addResources(const Container& container) {
    std::vector<int> amounts;
    for (int id = 1; id <= container.resourses_to_size(); ++id) {
        const int least = Amounts::at(container.resourses_from(), id);
        amounts.push_back(least + Random::below(container.resourses_to(id - 1) - least + 1));
    }
    if (!amounts.empty())
        _rewards.push_back(rewardOf(Kind::RESOURCES, amounts));
}

void ChestContent::addPotion() {
    std::vector<int> potions;
    for (const auto& artikul : _dictionary.itemArtikuls.all())
        if (artikul->type_id() == Types::ITEM_TYPE_ELIXIR)
            potions.push_back(artikul->artikul_id());
    if (!potions.empty())
        add({potions[size_t(Random::below(int(potions.size())))], 1});
}

int ChestContent::addNeededCard() {
    const auto opened = _player.triggers.find(Trigger::CHESTS_OPENED_TODAY);
    if (opened != _player.triggers.end() && opened->second > 0)
        return 0;
    const auto needed = _needs.mostNeededCard();
    if (needed.artikulId == 0)
        return 0;
    add(needed);
    return 1;
}

/// By chance, but nothing that the player can't use.
void ChestContent::addRolled(const Container& container) {
    const auto probabilityOf = [this](const auto& roll) {
        return _needs.refundFor(copiesIn(roll.reward())).empty() ? roll.prob() : 0;
    };
    int total = 0;
    for (const auto& roll : container.roll_rewards())
        total += probabilityOf(roll);
    for (int i = addNeededCard(); i < container.maximum_items() && total > 0; ++i) {
        int left = Random::below(total);
        const auto rolled = std::ranges::find_if(
            container.roll_rewards(), [&](const auto& roll) { return (left -= probabilityOf(roll)) < 0; });
        _rewards.emplace_back().mutable_reward()->CopyFrom(rolled->reward());
    }
}

void ChestContent::addThings(const Container& container) {
    int left = container.maximum_items() - addNeededCard();
    for (int quality = container.quality_guarantee_size(); quality > 0; --quality)
        for (int i = 0; i < container.quality_guarantee(quality - 1) && left > 0; ++i, --left)
            addThing(quality);
    for (; left > 0; --left)
        addThing(1);
}

/// Of this quality. When it has nothing that the player can use, he gets something better, or else something lesser.
void ChestContent::addThing(int quality) {
    std::vector<const Artikul*> things;
    for (const auto& artikul : _dictionary.itemArtikuls.all()) {
        const bool isThing = isCard(*artikul) || artikul->type_id() == Types::ITEM_TYPE_RUNE ||
                             artikul->type_id() == Types::ITEM_TYPE_PET;
        if (isThing && _needs.isWithinReach(artikul->artikul_id()) && !holds(artikul->artikul_id()))
            things.push_back(artikul.get());
    }
    const auto useless =
        std::ranges::partition(things, [this](const Artikul* each) { return _needs.isOfUse(each->artikul_id()); });
    if (useless.begin() != things.begin()) // Otherwise he has all, and gets coins for it.
        things.erase(useless.begin(), useless.end());
    if (things.empty())
        return;
    const auto distance = [quality](const Artikul* each) {
        const int gain = qualityOf(*each) - quality;
        return gain >= 0 ? gain : BEST_QUALITY - gain;
    };
    const int least = distance(*std::ranges::min_element(things, {}, distance));
    std::erase_if(things, [&](const Artikul* each) { return distance(each) > least; });
    const Artikul& thing = *things[size_t(Random::below(int(things.size())))];
    add({thing.artikul_id(), isCard(thing) ? 1 + Random::below(Needs::MOST_COPIES / qualityOf(thing)) : 1});
}

void ChestContent::add(const Needs::Copies& copies) {
    _rewards.push_back(rewardOf(Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED, {copies.artikulId, copies.count}));
}

bool ChestContent::holds(int artikulId) const {
    return std::ranges::any_of(
        _rewards, [artikulId](const auto& each) { return copiesIn(each.reward()).artikulId == artikulId; });
}

} // namespace sandbox::game
