#include "game/data/EventData.h"
#include "game/managers/BillingManager.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/ShopManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/SubscriptionsManager.h"
#include "game/managers/TimerChestsManager.h"
#include "game/managers/TournamentShopManager.h"
#include "platform/Random.h"
#include "tests/game/managers/HomeSession.h"

#include <cstdlib>

using namespace game::managers;
using game::core::Core;
using platform::Random;

namespace {

/// Somebody who does whatever comes to his mind, on a line that breaks.
class EconomyTest : public tests::HomeSession {
protected:
    /// What the client believes, in words.
    std::vector<std::string> state() {
        std::vector<std::string> lines;
        const auto add = [&lines](const std::string& name, auto... values) {
            std::string line = name;
            ((line += " " + std::to_string(values)), ...);
            lines.push_back(line);
        };
        for (int id = 1; id <= 11; ++id)
            add("resource", id, user.resources().amount(id));
        const auto& items = ItemsManager::getInstance();
        for (const auto& [artikulId, count] : items.getAllItemsQuantities())
            add("item", artikulId, count);
        for (const auto* list : {&items.equipment(), &items.elixirs(), &items.runes(), &items.pets(), &items.chests()})
            for (const auto& item : *list)
                add("artifact", item->artifactId(), item->artikulId(), item->currentDurab(), item->level());
        for (const auto& chest : TimerChestsManager::getInstance().timerChests())
            add("timer chest", chest->itemData()->artifactId(), chest->isLocked());
        for (const auto& offer : BillingManager::getInstance().personalOptions())
            add("offer", offer.optionId());
        const auto& slots = SlotsManager::getInstance();
        add("spins", slots.slotMachineTicketCount());
        add("gifts", slots.continuousTimes(), slots.hasDailyReward());
        for (const int id : {46, 47})
            add("subscription", id, SubscriptionsManager::getInstance().getActiveSubscriptionData(id) != nullptr);
        for (const auto& item : ShopManager::getInstance().items())
            add("card for sale", item->shopItemId);
        for (const auto& quest : DailyQuestsManager::getInstance().dailyQuests())
            add("quest", quest.quest_id(), quest.is_completed());
        add("premium", user.isPremium());
        std::ranges::sort(lines);
        return lines;
    }

    template <class List>
    static auto anyOf(const List& list) -> typename List::value_type {
        return list.empty() ? typename List::value_type() : list[size_t(Random::below(int(list.size())))];
    }

    using Action = std::function<void()>;
    /// One line each: what a player can do.
    std::vector<Action> actions = {
        [] { buy(ShopManager::getInstance().premiumItems(), true); },
        [] { buy(ShopManager::getInstance().items(), false); },
        [] {
            if (const auto item = anyOf(TournamentShopManager::getInstance().items()))
                TournamentShopManager::getInstance().buyItem(item);
        },
        [] {
            BillingManager::getInstance().requestBuyRewardOption(anyOf(std::vector{21, 25, 26, 27, 31, 32, 45, 11}));
        },
        [] {
            BillingManager::getInstance().requestActivatePromoCode(anyOf(std::vector{"WELCOME", "STARS", "OLD"}), {},
                                                                   {});
        },
        [] { BillingManager::getInstance().updatePersonalOptions(); },
        [] { SlotsManager::getInstance().useSlotMachine({}, {}); },
        [] { SlotsManager::getInstance().giveDailyReward(); },
        [] {
            if (const auto chest = anyOf(ItemsManager::getInstance().chests()))
                ItemsManager::getInstance().requestOpenContainer(chest, {}, {});
        },
        [] {
            if (const auto chest = anyOf(TimerChestsManager::getInstance().timerChests()))
                TimerChestsManager::getInstance().startUnlockContainer(chest->itemData(), {}, {});
        },
        [] {
            if (const auto chest = anyOf(TimerChestsManager::getInstance().timerChests()))
                TimerChestsManager::getInstance().openUnlockedContainer(chest, Random::below(2) == 0, {}, {});
        },
        [] {
            const auto& quests = DailyQuestsManager::getInstance().dailyQuests();
            if (!quests.empty())
                DailyQuestsManager::getInstance().requestFinishDailyQuest(quests[0].quest_id());
        },
    };

    static void buy(const ShopManager::Items& items, bool isPremium) {
        if (const auto item = anyOf(items))
            ShopManager::getInstance().buyItem(item, isPremium);
    }
};

TEST_F(EconomyTest, WhateverThePlayerDoesTheClientKnowsWhatTheServerKnows) {
    const char* wished = std::getenv("SEED");
    const int seed = wished ? std::atoi(wished) : 1;
    for (int round = 0; round < 3; ++round) {
        SCOPED_TRACE("SEED=" + std::to_string(seed + round));
        Random::seed(uint64_t(seed + round));
        ASSERT_TRUE(comeHome());
        player().balance = {5000, 500, 100, 100, 5, 3, 250, 100, 4, 30, 0};
        user.requestGetBalance();
        settle();
        for (int step = 0; step < 150; ++step) {
            actions[size_t(Random::below(int(actions.size())))]();
            if (Random::below(15) == 0)
                host->cutLines();
            if (Random::below(30) == 0)
                clock->advance(Random::below(5) * 3'600'000);
            if (Random::below(4) == 0)
                passSeconds(1);
        }
        passSeconds(3);
        DailyQuestsManager::getInstance().updateQuests();
        BillingManager::getInstance().updatePersonalOptions();
        settle();
        const auto before = state();
        Core::destroy(); // Who begins anew hears all from the server.
        ASSERT_TRUE(comeHome());
        DailyQuestsManager::getInstance().updateQuests();
        BillingManager::getInstance().updatePersonalOptions();
        settle();
        EXPECT_EQ(before, state());
        Core::destroy();
    }
}

} // namespace
