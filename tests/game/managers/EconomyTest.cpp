#include "game/data/EventData.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/NewsManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/ShopManager.h"
#include "game/managers/SkinsManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/SpellsManager.h"
#include "game/managers/SubscriptionsManager.h"
#include "game/managers/TimerChestsManager.h"
#include "game/managers/TournamentManager.h"
#include "game/managers/TournamentShopManager.h"
#include "platform/Random.h"
#include "proto/dictionary/avatars.pb.h"
#include "sandbox/game/world/World.h"
#include "tests/game/managers/HomeSession.h"

#include <cstdlib>

using namespace game::managers;
using namespace game::navigation;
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
        for (int slotId = 7; slotId <= 10; ++slotId)
            if (const auto potion = items.getItemDataBySlot(slotId))
                add("belt", slotId, potion->artifactId(), potion->currentDurab());
        add("belt is open to", items.lastUnlockedWaistSlotId());
        for (const int cultId : AvatarsManager::getInstance().cultIdsWithAvatars()) {
            for (const auto& worn : {items.getEquippedRunes(cultId), items.getEquippedPets(cultId)})
                for (const auto& [slotId, item] : worn)
                    add("worn", cultId, slotId, item->artifactId(), item->level(), item->satiety());
            add("look", cultId, SkinsManager::getInstance().getCurrentGender(cultId));
            for (const auto& avatar : game::dic().getAllSkins(cultId))
                add("skin", avatar->avatar_id(), SkinsManager::getInstance().isUnlocked(*avatar));
        }
        for (int spellId = 1; spellId < 70; ++spellId)
            add("spell", spellId, SpellsManager::getInstance().getSpellLevel(spellId));
        add("plays as", user.cultId(), user.gender(), user.avatarId());
        for (int id = 1; id <= 51; ++id)
            add("skill", id, user.getUserSkillValue(id));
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
        add("rating", RatingManager::getInstance().userRating());
        const auto& tournament = TournamentManager::getInstance();
        add("tournament", tournament.isTournamentActive(), tournament.isParticipant(), tournament.winSeries(),
            tournament.winsCounter());
        for (const auto& item : TournamentShopManager::getInstance().items())
            add("prize for sale", item->shopItemId, item->artikulId());
        const auto* race = RatingManager::getInstance().miniRatingInfo();
        add("race", race && race->is_active(), race && race->is_in_mini_rating(), race && race->has_reward());
        for (const auto& news : NewsManager::getInstance().filterAndGetActualNews())
            add("news", news->userNews().news_id(), news->isRead(), news->areRewardsTaken());
        std::ranges::sort(lines);
        return lines;
    }

    /// What the server tells only who asks, as its screens do.
    void askAnew() {
        DailyQuestsManager::getInstance().updateQuests();
        BillingManager::getInstance().updatePersonalOptions();
        TournamentManager::getInstance().updateInfoFull();
        TournamentShopManager::getInstance().updateShopInfo(); // Else in some hours.
        RatingManager::getInstance().updateMiniRatings();
        for (int i = 0; i < 50 && (i == 0 || ScreenManager::getInstance().currentScreenName() != "main"); ++i) {
            open("settings");
            open("main"); // Here news are asked for, when nothing opens at once.
        }
        settle();
    }

    /// Where the client was wrong: who begins anew hears all from the server.
    std::vector<std::string> findMistakes() {
        const auto before = state();
        Core::destroy();
        EXPECT_TRUE(comeHome());
        askAnew();
        std::vector<std::string> different;
        std::ranges::set_symmetric_difference(before, state(), std::back_inserter(different));
        return different;
    }

    template <class List>
    static auto anyOf(const List& list) -> typename List::value_type {
        return list.empty() ? typename List::value_type() : list[size_t(Random::below(int(list.size())))];
    }

    static int anyCult() { return anyOf(AvatarsManager::getInstance().cultIdsWithAvatars()); }
    static ItemsManager::ItemPtr anyWorn() {
        const int cultId = anyCult();
        const auto& items = ItemsManager::getInstance();
        return anyOf(Random::below(2) == 0 ? items.getEquippedRunes(cultId) : items.getEquippedPets(cultId)).itemData;
    }

    struct Action {
        const char* name;
        std::function<void()> doIt;
    };
    /// What a player can do, and what happens to him.
    std::vector<Action> actions = {
        {"buy a chest or a potion", [] { buy(ShopManager::getInstance().premiumItems(), true); }},
        {"buy a card", [] { buy(ShopManager::getInstance().items(), false); }},
        {"buy for tournament prizes",
            [] {
                if (const auto item = anyOf(TournamentShopManager::getInstance().items()))
                    TournamentShopManager::getInstance().buyItem(item);
            }},
        {"buy an offer for resources",
            [] {
                BillingManager::getInstance().requestBuyRewardOption(
                    anyOf(std::vector{21, 25, 26, 27, 31, 32, 45, 11}));
            }},
        {"use a promo code",
            [] {
                BillingManager::getInstance().requestActivatePromoCode(
                    anyOf(std::vector{"WELCOME", "STARS", "OLD"}), {}, {});
            }},
        {"ask for personal offers", [] { BillingManager::getInstance().updatePersonalOptions(); }},
        {"spin the wheels", [] { SlotsManager::getInstance().useSlotMachine({}, {}); }},
        {"take today's gift", [] { SlotsManager::getInstance().giveDailyReward(); }},
        {"open a chest",
            [] {
                if (const auto chest = anyOf(ItemsManager::getInstance().chests()))
                    ItemsManager::getInstance().requestOpenContainer(chest, {}, {});
            }},
        {"start a chest's countdown",
            [] {
                if (const auto chest = anyOf(TimerChestsManager::getInstance().timerChests()))
                    TimerChestsManager::getInstance().startUnlockContainer(chest->itemData(), {}, {});
            }},
        {"open a chest that needs time",
            [] {
                if (const auto chest = anyOf(TimerChestsManager::getInstance().timerChests()))
                    TimerChestsManager::getInstance().openUnlockedContainer(chest, Random::below(2) == 0, {}, {});
            }},
        {"upgrade a card",
            [] {
                if (const auto card = anyOf(ItemsManager::getInstance().equipment()))
                    ItemsManager::getInstance().upgradeItem(card, {}, {});
            }},
        {"put a potion on the belt",
            [] {
                if (const auto potion = anyOf(ItemsManager::getInstance().elixirs()))
                    ItemsManager::getInstance().moveToWaist(potion->artifactId(), 7 + Random::below(4), {});
            }},
        {"take a potion off the belt",
            [] {
                if (const auto potion = ItemsManager::getInstance().getItemDataBySlot(7 + Random::below(4)))
                    ItemsManager::getInstance().moveToBag(potion, {});
            }},
        {"buy a place on the belt",
            [] {
                if (Random::below(5) == 0)
                    ItemsManager::getInstance().unlockNextWaistSlot();
            }},
        {"put on a rune or a pet",
            [] {
                auto& items = ItemsManager::getInstance();
                if (const auto thing = anyOf(Random::below(2) == 0 ? items.runes() : items.pets()))
                    items.equipRune(thing, anyCult(), {}, {});
            }},
        {"take off a rune or a pet",
            [] {
                if (const auto thing = anyWorn())
                    ItemsManager::getInstance().unequipRune(thing, {}, {});
            }},
        {"upgrade a rune",
            [] {
                if (const auto thing = Random::below(2) == 0 ? anyWorn() : anyOf(ItemsManager::getInstance().runes()))
                    ItemsManager::getInstance().upgradeRune(thing, {}, Random::below(2) == 0, {}, {});
            }},
        {"feed a pet",
            [] {
                if (const auto thing = anyWorn())
                    ItemsManager::getInstance().feedPet(thing, {}, {}, {});
            }},
        {"destroy a rune",
            [] {
                if (const auto rune = anyOf(ItemsManager::getInstance().runes()))
                    ItemsManager::getInstance().destroyRune(rune, false);
            }},
        {"play as another avatar", [] { AvatarsManager::getInstance().equipAvatar(anyCult(), Random::below(3) - 1); }},
        {"take a quest's reward",
            [] {
                const auto& quests = DailyQuestsManager::getInstance().dailyQuests();
                if (!quests.empty())
                    DailyQuestsManager::getInstance().requestFinishDailyQuest(quests[0].quest_id());
            }},
        // What goes on in the world, and what it brings him.
        {"have another rating", [this] { server.orders().at("rating").second(std::to_string(Random::below(2'000))); }},
        {"take a reward of the leagues",
            [] { RatingManager::getInstance().takeRatingAchievementRewards(1 + Random::below(6), {}, {}); }},
        {"duel in the race", [this] { server.world().race.countDuel(player(), Random::below(2) == 0); }},
        {"see the race end", [this] { server.orders().at("race").second("end"); }},
        {"take the race's reward", [] { RatingManager::getInstance().takeMiniRatingRewards({}, {}); }},
        {"enter the tournament", [this] { server.world().tournament.enter(player()); }},
        {"duel in the tournament", [this] { server.world().tournament.countDuel(player(), Random::below(2) == 0); }},
        {"see the tournament end", [this] { server.orders().at("tournament").second("end"); }},
        {"be told of something",
            [this] {
                server.orders().at("announce").second(anyOf(std::vector{"47", "48", "58"}));
            }},
        {"take what came with it",
            [] {
                auto& events = EventsManager::getInstance();
                if (!events.isDisplayingEvent())
                    return;
                events.getEventReward(events.currentEvent());
                events.handleCloseCurrentEventWindow();
            }},
        {"read news",
            [] {
                if (const auto news = anyOf(NewsManager::getInstance().filterAndGetActualNews()))
                    NewsManager::getInstance().readNews(news);
            }},
        {"take what came with news",
            [] {
                if (const auto news = anyOf(NewsManager::getInstance().filterAndGetActualNews()))
                    NewsManager::getInstance().getNewsRewards(news);
            }},
    };

    static void buy(const ShopManager::Items& items, bool isPremium) {
        if (const auto item = anyOf(items))
            ShopManager::getInstance().buyItem(item, isPremium);
    }
};

TEST_F(EconomyTest, WhateverThePlayerDoesTheClientKnowsWhatTheServerKnows) {
    const char* wished = std::getenv("SEED");
    const int seed = wished ? std::atoi(wished) : 1;
    const char* wishedAction = std::getenv("ACTION"); // One by its name alone.
    for (int round = 0; round < 3; ++round) {
        SCOPED_TRACE("SEED=" + std::to_string(seed + round));
        Random::seed(uint64_t(seed + round));
        ASSERT_TRUE(comeHome());
        order("rich", "now");
        player().balance = {5000, 500, 100, 100, 5, 3, 250, 100, 4, 30, 0};
        user.requestGetBalance();
        settle();
        std::string done;
        for (int step = 0; step < 150; ++step) {
            const auto& [name, doIt] = actions[size_t(Random::below(int(actions.size())))];
            if (wishedAction && std::string(name) != wishedAction)
                continue;
            done += std::string("\n") + name;
            doIt();
            if (Random::below(15) == 0)
                host->cutLines();
            if (Random::below(30) == 0)
                clock->advance(Random::below(5) * 3'600'000);
            if (Random::below(4) == 0)
                passSeconds(1);
        }
        passSeconds(3);
        askAnew();
        EXPECT_THAT(findMistakes(), testing::IsEmpty()) << "after these:" << done;
        Core::destroy();
    }
}

TEST_F(EconomyTest, WhoKeepsTheGameInHisPocketForANightFindsTheMorningThere) {
    ASSERT_TRUE(comeHome());
    askAnew();
    clock->advance(14 * 3'600'000); // It is half past twelve by the tests' clock.
    passSeconds(3);
    EXPECT_THAT(findMistakes(), testing::IsEmpty());
}

} // namespace
