#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/combat.pb.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/events.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "proto/shop.pb.h"
#include "proto/tournaments.pb.h"
#include "sandbox/game/Artikuls.h"
#include "sandbox/game/ChestContent.h"
#include "sandbox/game/DirectClient.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

#include <gmock/gmock.h>

using namespace sandbox::game;
using proto::Amounts;
using proto::common::Resources;

namespace {

/// What playing brings, and what it costs to have it sooner.
class ProgressTest : public testing::Test {
protected:
    ProgressTest() {
        server.createPlayer().deviceKey = "key";
        client = std::make_unique<DirectClient>(server, "key");
        server.orders().at("hands").second("cunning");
        server.orders().at("seed").second("1"); // Who only looks on may be beaten before he has passed three turns.
    }

    Player& player() { return server.players().begin()->second; }
    /// True when he has won.
    bool fight(int campaignCombat = 0) {
        proto::combat::putPveRequest::Request campaign;
        campaign.set_combat_id(campaignCombat);
        if (campaignCombat != 0)
            client->ask<proto::combat::putPveRequest>(campaign);
        else
            client->ask<proto::combat::putPvpRequest>();
        loop.advance(5'000);
        opponent = client->ask<proto::main::getUserState>().activity().request().opponent_info().user_info();
        loop.advance(5'000);
        shown = client->ask<proto::combat::getGameInfo>().game_info();
        client->ask<proto::combat::readyToCombat>();
        for (int i = 0; i < 60; ++i) { // Who is silent for a minute has left.
            loop.advance(20'000);
            client->ask<proto::main::getUserState>();
        }
        const auto state = client->ask<proto::main::getUserState>();
        client->ask<proto::main::clearWinnerLoserStates>();
        return state.activity().activity() == proto::common::Activities::WINNING_COMBAT;
    }

    auto countTold(int typeId) { return std::ranges::count(player().announcements, typeId, &Announcement::typeId); }
    bool isTold(int typeId) { return countTold(typeId) > 0; }
    /// The number of the last announcement that waits to give something.
    int lastWithGift() {
        const auto& all = player().announcements;
        const auto found = std::find_if(
            all.rbegin(), all.rend(), [](const auto& one) { return !one.areGiftsTaken && !one.gifts.empty(); });
        return found == all.rend() ? 0 : found->number;
    }
    void give(int kind, int param) {
        Ledger::Rewards rewards;
        rewards.Add()->set_reward_id(kind);
        rewards[0].add_params(param);
        Ledger(server, player()).give(rewards);
    }

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    GameServer server{clock, {.dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"}};
    std::unique_ptr<DirectClient> client;
    proto::common::UserInfo opponent; ///< Of the last duel.
    proto::combat::GameInfo shown;    ///< At its beginning.
};

TEST_F(ProgressTest, whoeverWinsGetsAChestWhileThereIsAPlace) {
    for (int duel = 0; duel < 60 && player().timerChests.size() < 4; ++duel) {
        const size_t before = player().timerChests.size();
        const bool isWon = fight();
        EXPECT_EQ(player().timerChests.size(), before + isWon);
    }
    ASSERT_EQ(player().timerChests.size(), 4U);
    for (int duel = 0; duel < 20 && !fight(); ++duel) {
    }
    EXPECT_EQ(player().timerChests.size(), 4U) << "all places are taken";
}

// Some days in the life of somebody who does whatever his quests and medals ask for, with the commands of the client.
TEST_F(ProgressTest, eachQuestAndEachMedalIsFulfilledByPlaying) {
    namespace daily = proto::daily;
    constexpr int WOODEN_CHEST_OFFER = 1;
    server.orders().at("rich").second("now");
    for (auto& item : player().items)
        if (proto::items::ItemTypes::ITEM_TYPE_RELIC >=
            server.dictionary()->itemArtikuls.find(item.artikulId)->type_id())
            item.count = 1'000; // Enough for all levels.
    const auto openChest = [&] {
        client->order<proto::shop::shopBuyPremiumItem>(WOODEN_CHEST_OFFER);
        client->order<proto::items::openContainer>(player().findItem(501)->id);
    };
    const auto upgradeCard = [&] {
        for (const auto& item : std::vector(player().items))
            if (client->order<proto::items::upgradeItem>(item.id) == 0)
                return;
    };
    const std::map<int, std::function<void()>> deeds{
        {Trigger::CHESTS_OPENED, openChest},
        {Trigger::CHESTS_OPENED_TODAY, openChest},
        {Trigger::CARDS_UPGRADED, upgradeCard},
        {Trigger::CARDS_UPGRADED_TODAY, upgradeCard},
    };
    const auto fulfil = [&](const auto& restrictions, const std::string& what) {
        for (const auto& each : restrictions) {
            const auto deed = deeds.find(each.trigger_id());
            int& value = player().triggers[each.trigger_id()];
            value = std::max(value, each.lower_bound() - 25); // The highest ranks take a month.
            for (int times = 0; player().triggers[each.trigger_id()] < each.lower_bound(); ++times) {
                ASSERT_LT(times, 300) << what << " stands at " << player().triggers[each.trigger_id()];
                if (deed != deeds.end()) {
                    deed->second();
                    continue;
                }
                server.orders().at("rating").second("0"); // Among those he can beat ten times in a row.
                fight();
            }
        }
    };

    std::set<int> quests;
    for (int day = 0; day < 2; ++day) {
        client->ask<daily::getDailyQuestsAndTimer>();
        for (const auto& quest : std::vector(player().quests)) {
            const auto record = server.dictionary()->dailyQuests.find(quest.id);
            fulfil(record->quest_conditions(), record->title());
            EXPECT_EQ(client->order<daily::finishDailyQuest>(quest.id), 0);
            quests.insert(quest.id);
        }
        loop.advance(86'400'000);
    }
    EXPECT_EQ(quests.size(), server.dictionary()->dailyQuests.all().size());

    auto medals = server.dictionary()->medals.all();
    std::ranges::reverse(medals); // Better cards first: they help to win.
    for (const auto& medal : medals)
        for (const auto& rank : medal->medal_ranks()) {
            const std::string what = medal->title() + " " + std::to_string(rank.rank_id());
            fulfil(rank.restrictions(), what);
            EXPECT_EQ(client->order<proto::main::takeMedalReward>(medal->medal_id()), 0) << what;
            const int diamonds = Amounts::at(player().balance, Resources::DIAMONDS);
            client->order<proto::events::getEventReward>(lastWithGift());
            EXPECT_EQ(Amounts::at(player().balance, Resources::DIAMONDS) - diamonds,
                Amounts::at(rank.rewards(0).params(), Resources::DIAMONDS))
                << what;
        }
}

TEST_F(ProgressTest, aQuestBringsWhatItsTextSays) {
    using namespace proto::daily;
    client->ask<getDailyQuestsAndTimer>();
    server.orders().at("quests").second("done");
    for (const auto& quest : std::vector(player().quests)) {
        client->order<finishDailyQuest>(quest.id);
        const auto& gift = player().announcements.back().gifts.at(0);
        const std::string text = server.dictionary()->dailyQuests.find(quest.id)->description();
        for (const int amount : gift.params)
            EXPECT_TRUE(amount == 0 || text.find(std::to_string(amount) + " ") != std::string::npos)
                << amount << " in " << text;
    }
}

TEST_F(ProgressTest, whoHasNoCardLeftToUpgradeIsNotAskedTo) {
    player().items.clear();
    for (const auto& artikul : server.dictionary()->itemArtikuls.all())
        if (isCard(*artikul))
            player().items.push_back({.artikulId = artikul->artikul_id(), .level = artikul->artikul_levels_size() + 1});
    for (int day = 0; day < 4; ++day) {
        client->ask<proto::daily::getDailyQuestsAndTimer>();
        EXPECT_EQ(player().quests.size(), 3U);
        for (const auto& quest : player().quests) {
            const auto record = server.dictionary()->dailyQuests.find(quest.id);
            EXPECT_NE(record->quest_conditions(0).trigger_id(), Trigger::CARDS_UPGRADED_TODAY) << "on day " << day;
        }
        loop.advance(86'400'000);
    }
}

TEST_F(ProgressTest, whatWasDoneInTheEveningIsPaidInTheMorning) {
    constexpr int QUEST_FINISHED = 64;
    using proto::daily::getDailyQuestsAndTimer;
    client->ask<getDailyQuestsAndTimer>();
    server.orders().at("quests").second("done");
    const auto done = player().quests.size();
    for (int day = 0; day < 2; ++day) {
        loop.advance(86'400'000);
        client->ask<getDailyQuestsAndTimer>();
        EXPECT_EQ(countTold(QUEST_FINISHED), done) << "after " << day + 1 << " days";
    }
}

TEST_F(ProgressTest, eachOpponentHasANameThatFitsHim) {
    std::map<std::string, int> looks;
    for (int duel = 0; duel < 12; ++duel) {
        fight();
        const auto known = looks.emplace(opponent.nick(), opponent.avatar_id()).first;
        EXPECT_EQ(known->second, opponent.avatar_id()) << opponent.nick();
    }
    EXPECT_GT(looks.size(), 6U);
    EXPECT_FALSE(looks.contains(""));
}

TEST_F(ProgressTest, theFirstOpponentShowsNoMoreThanANewcomerHas) {
    using Skills = proto::combat::UserSkills;
    constexpr int OF_A_RUNE = 3; // Both wear one.
    fight();
    int own = 0, others = 0;
    for (const auto& one : shown.players())
        for (const int skill : {Skills::US_ATTACK, Skills::US_HEALING, Skills::US_WILL})
            (one.user_id() == player().id ? own : others) += Amounts::at(one.user_skills(), skill);
    EXPECT_LE(others, own + OF_A_RUNE);
}

// There the client adds up what each of them tells of itself.
TEST_F(ProgressTest, runesOfAKindDoInADuelWhatTheAvatarsPageSays) {
    constexpr int RUNE_OF_FLAME = 302, SLOT = 1, ATTACK = proto::combat::UserSkills::US_ATTACK;
    player().wornItems.clear();
    int promised = Amounts::at(player().skills, ATTACK);
    for (const int id : {901, 902, 903}) {
        const Item rune{id, RUNE_OF_FLAME};
        player().wornItems.push_back({player().cultId, SLOT, rune});
        promised += Amounts::at(artifactOf(*server.dictionary(), rune).user_absolute_modifiers(), ATTACK);
    }
    fight();
    const auto own = std::ranges::find(shown.players(), player().id, [](const auto& one) { return one.user_id(); });
    EXPECT_EQ(Amounts::at(own->user_skills(), ATTACK), promised);
}

TEST_F(ProgressTest, whoeverIsAboutToLeaveHisLeagueMeetsItsGuardianAndIsPaidOnce) {
    constexpr int GUARDIAN = 113, SILVER_CHEST = 502;
    const auto chests = [&] { return std::ranges::count(player().items, SILVER_CHEST, &Item::artikulId); };
    const auto winAt = [&](const char* rating) {
        for (int tries = 0; tries < 30; ++tries) {
            server.orders().at("rating").second(rating);
            if (fight())
                return;
        }
        ADD_FAILURE() << "nobody beats " << opponent.nick();
    };
    winAt("440");
    EXPECT_NE(opponent.user_id(), GUARDIAN);
    EXPECT_EQ(chests(), 0);
    for (const char* time : {"first", "second"}) {
        winAt("480");
        EXPECT_EQ(opponent.user_id(), GUARDIAN);
        EXPECT_GE(player().rating, 500) << "the " << time << " time";
        EXPECT_EQ(chests(), 1) << "the " << time << " time";
    }
    server.orders().at("rating").second("480");
    for (int i = 0; i < 2 && client->order<proto::tournaments::putTournamentRequest>() < 0; ++i)
        server.orders().at("tournament").second("end"); // Then the next one begins.
    loop.advance(5'000);
    const auto activity = client->ask<proto::main::getUserState>().activity();
    EXPECT_EQ(activity.activity(), proto::common::Activities::READY_TO_COMBAT);
    EXPECT_NE(activity.request().opponent_info().user_info().user_id(), GUARDIAN) << "a tournament moves no rating";
}

TEST_F(ProgressTest, theFirstChestOfADayHoldsTheCardThatIsNeededMost) {
    constexpr int WOODEN_CHEST = 501;
    const auto& ofJoy = server.dictionary()->artikulGroups.find(2)->artikul_ids();
    for (const int ofValor : server.dictionary()->artikulGroups.find(1)->artikul_ids())
        ASSERT_TRUE(player().findItem(ofValor)) << ofValor << ": a newcomer could not play as his only avatar";
    const auto lacking = [&] {
        return std::ranges::count(ofJoy, nullptr, [&](int id) { return player().findItem(id); });
    };
    const auto openFirstOfTheDay = [&] {
        player().triggers[Trigger::CHESTS_OPENED_TODAY] = 0;
        Ledger(server, player()).giveItem(WOODEN_CHEST);
        EXPECT_EQ(client->order<proto::items::openContainer>(player().findItem(WOODEN_CHEST)->id), 0);
    };
    while (const auto before = lacking()) {
        openFirstOfTheDay();
        ASSERT_LT(lacking(), before);
        EXPECT_TRUE(lacking() < 2 || (!player().findItem(124) && !player().findItem(125))) << "Levels bring these";
    }
    // Then one that an upgrade waits for.
    const auto needed = [&](const Item& card) {
        const auto artikul = server.dictionary()->itemArtikuls.find(card.artikulId);
        return artikul->artikul_levels().empty() ? 0 : artikul->artikul_levels(0).requirement_count();
    };
    for (auto& item : player().items)
        item.count = std::max(item.count, needed(item));
    auto& card = *std::ranges::find(player().items, 123, &Item::artikulId);
    card.count = needed(card) - 1;
    openFirstOfTheDay();
    EXPECT_GE(player().findItem(123)->count, needed(*player().findItem(123)));

    // Who could raise them all is given what the next levels take.
    const auto copies = [&] {
        int all = 0;
        for (const auto& item : player().items)
            if (std::ranges::count(ofJoy, item.artikulId) > 0 || (item.artikulId >= 111 && item.artikulId <= 115))
                all += item.count;
        return all;
    };
    for (auto& item : player().items)
        item.count = std::max(item.count, needed(item));
    const int before = copies();
    openFirstOfTheDay();
    EXPECT_GT(copies(), before);
}

// Also for who has everything already that is rarer than any card.
TEST_F(ProgressTest, aChestHoldsWhatItPromises) {
    const auto dictionary = server.dictionary();
    const auto countFrom = [&](int leastQuality, const ChestContent::Rewards& rewards) {
        return std::ranges::count_if(rewards, [&](const auto& each) {
            const auto thing = dictionary->itemArtikuls.find(Amounts::at(each.reward().params(), 1));
            return each.reward().reward_id() == proto::common::reward::Id::GIVE_ARTIKUL_QUANTITY_UNBOUNDED &&
                   thing->type_id() != proto::items::ItemTypes::ITEM_TYPE_ELIXIR && qualityOf(*thing) >= leastQuality;
        });
    };
    for (const char* who : {"a newcomer", "who has all pets"}) {
        for (const auto& chest : dictionary->itemArtikuls.all()) {
            const auto& promised = chest->container().quality_guarantee();
            for (int times = 0; times < 20 && !promised.empty(); ++times) {
                const auto content = ChestContent(*dictionary, player()).open(chest->container());
                int least = 0;
                for (int quality = promised.size(); quality > 0; --quality) {
                    least += promised[quality - 1];
                    EXPECT_GE(countFrom(quality, content), least) << who << ": " << chest->title() << ", " << quality;
                }
            }
        }
        for (const int pet : {401, 402, 403, 404, 405})
            give(proto::common::reward::Id::GIVE_ARTIKUL_UNBOUNDED, pet);
    }
}

// Of everything that chests and shops bring: who has all copies of a card has no use for more of them.
TEST_F(ProgressTest, nothingIsOfferedThatThePlayerCanNotUse) {
    constexpr int LAST_LEAGUE = 3'000, PLENTY = 1'000, STORM_CHEST = 506, LAST_CARD = 165;
    const std::set<int> growing{114, 123, 142, 161};
    give(proto::common::reward::Id::GIVE_RATING_POINTS, LAST_LEAGUE);
    for (const auto& cult : server.dictionary()->artikulGroups.all())
        for (const int id : cult->artikul_ids())
            Ledger(server, player()).giveItem(id, growing.contains(id) ? 1 : PLENTY);
    const auto expectUseful = [&](const auto& items, const char* where) {
        for (const auto& item : items) {
            const int id = item.art_info().artikul_id();
            EXPECT_TRUE(id > LAST_CARD || growing.contains(id)) << id << " in " << where;
        }
    };
    proto::shop::shopGetInfo::Request others;
    others.set_force_regen(true);
    std::set<int> seen;
    for (int i = 0; i < 20; ++i) {
        const auto shop = client->ask<proto::shop::shopGetInfo>(others);
        expectUseful(shop.items(), "the shop");
        EXPECT_EQ(shop.items_size(), 3);
        for (const auto& item : shop.items())
            seen.insert(item.art_info().artikul_id());
        expectUseful(client->ask<proto::tournaments::tournamentShopGetInfo>().items(), "the tournament's shop");
        loop.advance(6 * 3'600'000);
    }
    EXPECT_EQ(seen, growing) << "each has its turn";

    for (int i = 0; i < 5; ++i) {
        Ledger(server, player()).giveItem(STORM_CHEST);
        proto::items::openUnlockedContainer::Request request;
        request.set_artifact_id(player().timerChests.back().id);
        request.set_open_now(true);
        player().balance.assign(10, PLENTY);
        const auto answer = client->ask<proto::items::openUnlockedContainer>(request);
        for (const auto& each : answer.container_rewards())
            EXPECT_EQ(each.refund_size(), 0) << each.reward().params(0);
    }
}

TEST_F(ProgressTest, whatRisesIsToldOnce) {
    constexpr int NEW_MEDAL = 46, NEW_PET = 67, COPPER_LEAGUE = 72;
    constexpr int FALCON = 402, DUELIST_SECOND_RANK = 25, WHOLE = 2;
    for (const int points : {160, -100, 100})
        give(proto::common::reward::Id::GIVE_RATING_POINTS, points);
    EXPECT_EQ(countTold(COPPER_LEAGUE), 1);

    for (int times = 0; times < 2; ++times)
        give(proto::common::reward::Id::GIVE_ARTIKUL_UNBOUNDED, FALCON);
    EXPECT_EQ(player().findItem(FALCON)->level, WHOLE);
    EXPECT_EQ(countTold(NEW_PET), 1);

    Ledger(server, player()).setTrigger(Trigger::DUELS, DUELIST_SECOND_RANK);
    EXPECT_FALSE(isTold(NEW_MEDAL)) << "the first ranks come all on the first evening";
    client->order<proto::main::takeMedalReward>(1);
    EXPECT_TRUE(isTold(NEW_MEDAL));
}

TEST_F(ProgressTest, whoBeginsAnewIsToldWhatHeReallyGets) {
    constexpr int GOLDEN_CHEST = 503;
    for (const int gift : {11, 14}) { // A look, and a pet.
        for (const bool isKnown : {false, true}) {
            player().dailyGifts.taken = gift - 1;
            player().dailyGifts.nextGift = server.wallMilliseconds();
            const int told =
                client->ask<proto::daily::getContinuousRewards>().continuous_rewards(gift - 1).rewards(0).params(0);
            client->ask<proto::daily::giveDailyReward>();
            EXPECT_EQ(told, player().announcements.back().gifts.at(0).params.at(0));
            EXPECT_EQ(told == GOLDEN_CHEST, isKnown) << gift;
            client->order<proto::events::getEventReward>(lastWithGift());
        }
    }
}

TEST_F(ProgressTest, othersWinTheJackpotBeforeItGrowsTooMuch) {
    std::set<std::string> winners;
    for (int week = 0; week < 5; ++week) {
        loop.advance(7 * 86'400'000LL);
        const auto info = client->ask<proto::daily::getSlotMachineInfo>();
        EXPECT_LT(info.curr_jackpot_value(1), 1'600);
        winners.insert(info.last_jackpot_user().nick());
    }
    EXPECT_GT(winners.size(), 2U);
}

TEST_F(ProgressTest, newsGoWhenTheyHaveNothingToTellAnyMore) {
    constexpr unsigned WELCOME = 1, LAST_CHANCE = 5;
    const auto isThere = [&](unsigned id) {
        const auto answer = client->ask<proto::events::getUserNews>();
        return std::ranges::count(answer.news(), id, [](const auto& news) { return news.news_id(); }) > 0;
    };
    EXPECT_TRUE(isThere(WELCOME));
    for (int week = 0; week < 3; ++week) {
        loop.advance(7 * 86'400'000LL);
        EXPECT_FALSE(isThere(WELCOME)) << week;
    }
    for (int i = 0; i < 6 && !isThere(LAST_CHANCE); ++i) // It comes with each hour.
        loop.advance(600'000);
    proto::events::getNewsRewards::Request gift;
    gift.set_news_id(LAST_CHANCE);
    EXPECT_EQ(client->ask<proto::events::getNewsRewards>(gift).error_code(), 0);
    EXPECT_FALSE(isThere(LAST_CHANCE));
}

TEST_F(ProgressTest, onlyWhoHadMuchOfASubscriptionIsWarnedOfItsEnd) {
    constexpr int ENDS_SOON = 50, DAY = 86'400;
    const auto takeAndUse = [&](int days) {
        Ledger(server, player()).subscribe(Subscription::PREMIUM, days * DAY);
        loop.advance((days * DAY - 3'600) * int64_t(1'000));
        client->ask<proto::daily::checkIntervalRewards>();
    };
    takeAndUse(1);
    EXPECT_FALSE(isTold(ENDS_SOON));
    takeAndUse(3);
    EXPECT_TRUE(isTold(ENDS_SOON));
}

TEST_F(ProgressTest, aWeekOfPremiumIsToldAsSevenDaysAndBringsSevenGifts) {
    constexpr int DAY = 86'400, GIFT_OF_SUBSCRIPTION = 55;
    Ledger(server, player()).subscribe(Subscription::PREMIUM, 7 * DAY);
    loop.advance(60'000); // He looks at it a little later.
    const auto active = client->ask<proto::daily::getActiveIntervalRewards>();
    ASSERT_EQ(active.active_interval_rewards_size(), 1);
    EXPECT_EQ(active.active_interval_rewards(0).backtimer() / DAY, 7);
    for (int day = 0; day < 9; ++day) {
        client->ask<proto::daily::checkIntervalRewards>();
        loop.advance(DAY * int64_t(1'000));
    }
    EXPECT_EQ(countTold(GIFT_OF_SUBSCRIPTION), 7);
    EXPECT_TRUE(player().subscriptions.empty());

    const auto last = [this] { return player().announcements.back().gifts.at(0).params; };
    Ledger(server, player()).subscribe(Subscription::PREMIUM, 7 * DAY);
    client->ask<proto::daily::checkIntervalRewards>();
    auto ofFourDays = last();
    for (int& amount : ofFourDays)
        amount *= 4;
    loop.advance(4 * DAY * int64_t(1'000));
    client->ask<proto::daily::checkIntervalRewards>();
    EXPECT_EQ(last(), ofFourDays) << "what was missed is one gift";
}

TEST_F(ProgressTest, anAvatarMeetsOthersWhenHeHasBeenTrained) {
    const auto tryTournament = [this] {
        for (const char* wish : {"end", "end"}) { // One of both begins it.
            const int code = client->order<proto::tournaments::putTournamentRequest>();
            if (code != proto::tournaments::putTournamentRequest::Errors::NO_ACTIVE_TOURNAMENT)
                return code;
            server.orders().at("tournament").second(wish);
        }
        return 0;
    };
    constexpr int JOY = 2;
    player().cultId = JOY;
    { Ledger(server, player()).setTrigger(Trigger::UNTRAINED + JOY, 1); }
    const auto balance = player().balance;
    EXPECT_LT(tryTournament(), 0);
    EXPECT_LT(client->order<proto::combat::putPvpRequest>(), 0);
    EXPECT_EQ(player().balance, balance) << "nobody pays for what he may not do";
    { Ledger(server, player()).setTrigger(Trigger::UNTRAINED + JOY, 0); }
    EXPECT_EQ(client->order<proto::combat::putPvpRequest>(), 0);
}

TEST_F(ProgressTest, onlyATournamentThatRunsInvites) {
    constexpr int TOURNAMENT_BEGUN = 52;
    player().contentLock.clear();
    const auto endPart = [this] {
        server.orders().at("tournament").second("end");
        loop.advance(1'000);
        server.world();
        return countTold(TOURNAMENT_BEGUN);
    };
    const auto first = endPart(); // It begins now, or is over.
    EXPECT_EQ(endPart(), 1 - first);
    EXPECT_EQ(endPart(), first);
}

TEST_F(ProgressTest, theRaceCountsForWhoeverHasItOpen) {
    auto& race = server.world().race;
    race.countDuel(player(), true);
    EXPECT_FALSE(player().race.isIn);
    player().contentLock.clear();
    race.countDuel(player(), true);
    EXPECT_TRUE(player().race.isIn);
}

/// Everything in diamonds, at the prices of whoever buys it alone.
class Worth {
public:
    explicit Worth(const proto::Dictionary& dictionary) : _dictionary(dictionary) {
        _resources[Resources::DIAMONDS] = 1;
        for (const int id : {Resources::COINS, Resources::SHATTERS, Resources::ONYX, Resources::PET_FOOD}) {
            const auto option = dictionary.paymentOptions.find(dictionary.resources.find(id)->option_id());
            _resources[id] = Amounts::at(option->price(), Resources::DIAMONDS) /
                             double(Amounts::at(option->rewards(0).params(), id));
        }
    }

    double of(const google::protobuf::RepeatedField<int32_t>& amounts) const {
        double worth = 0;
        for (const auto& [id, each] : _resources)
            worth += each * Amounts::at(amounts, id);
        return worth;
    }
    double of(const google::protobuf::RepeatedPtrField<proto::common::Reward>& rewards) const {
        using Skills = proto::items::ArtSkills;
        double worth = 0;
        for (const auto& reward : rewards) {
            if (reward.reward_id() == proto::common::reward::Id::RESOURCES) {
                worth += of(reward.params());
                continue;
            }
            const auto& skills = _dictionary.itemArtikuls.find(reward.params(0))->art_skills();
            worth +=
                reward.params(1) * (Amounts::at(skills, Skills::AS_DIAMOND_PRICE) +
                                       _resources.at(Resources::COINS) * Amounts::at(skills, Skills::AS_COIN_PRICE));
        }
        return worth;
    }
    /// Of an offer, at the price of the smallest pack when it costs money.
    double priceOf(const proto::main::dictionaryData::PaymentOption& option) const {
        constexpr double DIAMONDS_A_CENT = 80 / 99.0;
        return option.price().empty() ? option.billing_option().social_prices(0).social_price() * DIAMONDS_A_CENT
                                      : of(option.price());
    }

private:
    const proto::Dictionary& _dictionary;
    std::map<int, double> _resources;
};

TEST_F(ProgressTest, nobodyIsAskedForMoneyBeforeHisFirstVictory) {
    Ledger::Rewards experience;
    experience.Add()->set_reward_id(proto::common::reward::Id::RESOURCES);
    Amounts::add(*experience[0].mutable_params(), Resources::EXPERIENCE, 60);
    Ledger(server, player()).give(experience);
    ASSERT_EQ(player().level, 2);
    EXPECT_TRUE(player().personalOffers.empty());
    server.orders().at("hands").second("over"); // He lets three turns pass, and loses.
    EXPECT_FALSE(fight());
    EXPECT_TRUE(player().personalOffers.empty());
    server.orders().at("hands").second("careful");
    EXPECT_TRUE(fight()) << "newcomers meet beginners";
    EXPECT_EQ(player().personalOffers.size(), 3U);
}

TEST_F(ProgressTest, whoeverOnlyLooksOnIsToldWhyHeLost) {
    constexpr int LOST_BY_PASSING = 65;
    fight();
    EXPECT_FALSE(isTold(LOST_BY_PASSING));
    server.orders().at("hands").second("over");
    EXPECT_FALSE(fight(1));
    EXPECT_FALSE(isTold(LOST_BY_PASSING)) << "in the campaign he has tried again before he could read it";
    EXPECT_FALSE(fight());
    EXPECT_TRUE(isTold(LOST_BY_PASSING));
}

TEST_F(ProgressTest, aSubscriptionSaysThatItHasBegun) {
    constexpr int PREMIUM_WEEK = 51, SUBSCRIPTION_BEGUN = 56;
    const std::string order = R"({\"orderId\":\"1\",\"productId\":\")" + std::to_string(PREMIUM_WEEK) + R"(\"})";
    ASSERT_EQ(acceptReceipt(server, {{"userId", std::to_string(player().id)},
                                        {"receipt", R"({"signature":"local","signedData":")" + order + "\"}"}}),
        "success");
    EXPECT_TRUE(isTold(SUBSCRIPTION_BEGUN));
}

TEST_F(ProgressTest, offersThatGiveTheSameCostTheSame) {
    const Worth worth(*server.dictionary());
    for (const auto& option : server.dictionary()->paymentOptions.all()) {
        const auto& offer = option->billing_option();
        if (!offer.is_active()) // Looks have no other price.
            continue;
        const bool isPersonal = option->type_id() == 3 || option->type_id() == 4; // Those are better, and come once.
        const double gain = worth.of(option->rewards()) / worth.priceOf(*option);
        EXPECT_GE(gain, isPersonal ? 1.1 : 0.8) << offer.title() << " is too dear";
        EXPECT_LE(gain, isPersonal ? 2.5 : 1.5) << offer.title() << " is too cheap";
        const int told = std::atoi(offer.title().c_str());
        EXPECT_TRUE(told == 0 || std::ranges::count(option->rewards(0).params(), told)) << offer.title();
    }
}

} // namespace
