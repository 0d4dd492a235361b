#include "sandbox/game/world/World.h"

#include "corelib/GameCookie.h"
#include "corelib/StageProvider.h"
#include "display/FrameClock.h"
#include "game/core/CombatManagerEvent.h"
#include "game/managers/AdvertisingManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/NewsManager.h"
#include "game/managers/RateGameManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/TournamentManager.h"
#include "game/managers/TournamentShopManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "platform/Application.h"
#include "platform/device/LocalServices.h"
#include "proto/combat.pb.h"
#include "proto/daily.pb.h"
#include "proto/main.pb.h"
#include "proto/rating.pb.h"
#include "proto/services.pb.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"
#include "tests/game/managers/HomeSession.h"

using namespace game::managers;
using namespace game::navigation;
using game::core::Core;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

namespace events = proto::events;

class WorldTest : public tests::HomeSession {};

// --- Announcements ---

class EventsTest : public WorldTest {
protected:
    EventsManager& manager = EventsManager::getInstance();

    static proto::common::Reward diamonds(int amount) {
        proto::common::Reward reward;
        reward.set_reward_id(proto::common::reward::Id::RESOURCES);
        reward.add_params(0);
        reward.add_params(amount);
        return reward;
    }
    void announce(int typeId, int diamondsWithIt = 0) {
        sandbox::game::Ledger::Rewards rewards;
        if (diamondsWithIt)
            *rewards.Add() = diamonds(diamondsWithIt);
        sandbox::game::announce(server, player(), {.typeId = typeId}, rewards);
    }
    /// As its screen would: takes what comes with it, and goes.
    void lookAt(const std::string& screenName) {
        ASSERT_EQ(ScreenManager::getInstance().currentScreenName(), screenName);
        const auto params = std::dynamic_pointer_cast<BaseEventScreenParams>(screens.made[screenName]->params());
        ASSERT_TRUE(params);
        manager.getEventReward(params->eventData);
        manager.getEventReward(params->eventData);
        ScreenManager::getInstance().closeScreenByName(screenName);
        manager.handleCloseCurrentEventWindow();
        settle();
    }
};

TEST_F(EventsTest, EachIsShownOnceAndPaidOnceTheUrgentOnesFirst) {
    ASSERT_TRUE(comeHome());
    const int before = user.resources().diamonds();
    open("shop");
    announce(48, 5);
    announce(58, 7);
    announce(47, 11);
    settle();
    lookAt("eventPaymentSuccess"); // Urgent: on any screen.
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "shop") << "the others wait for their turn";

    open("main");
    settle();
    server.tell(player().id, events::NewEventEvent()); // Told again, they are no news.
    settle();
    lookAt("eventPaymentCompensation");
    lookAt("eventWithRewards");
    EXPECT_FALSE(manager.isDisplayingEvent());
    EXPECT_EQ(user.resources().diamonds(), before + 23);
    EXPECT_THAT(player().announcements, IsEmpty());
}

TEST_F(EventsTest, WhatCanNotBeShownHoldsNobodyUpAndIsNotLost) {
    ASSERT_TRUE(comeHome());
    screens.unknown.insert("eventNewSkin");
    screen.isNewLevelBroken = true;
    SlotsManager::getInstance().setWheelSpinningNow(true);
    announce(63, 5);
    announce(999); // Of a type that the dictionary lacks.
    announce(7);   // A new level, whose window breaks.
    announce(48);
    settle();
    SlotsManager::getInstance().setWheelSpinningNow(false);
    settle();
    lookAt("eventPaymentCompensation");
    EXPECT_EQ(player().announcements.size(), 3u) << "neither read nor paid";

    // A session that ends while one is shown: nothing opens into its end, and the next session tells of it again.
    announce(58);
    settle();
    ASSERT_EQ(ScreenManager::getInstance().currentScreenName(), "eventWithRewards");
    manager.handleCloseCurrentEventWindow();
    Core::destroy();
    screens.unknown.clear();
    ASSERT_TRUE(comeHome());
    settle();
    lookAt("eventNewSkin");
    lookAt("eventWithRewards");
}

TEST_F(EventsTest, ARefusedRewardComesAgain) {
    ASSERT_TRUE(comeHome());
    const int before = user.resources().diamonds();
    server.misbehave<events::getEventReward>({.times = 1, .errorCode = -401});
    announce(47, 5);
    settle();
    lookAt("eventPaymentSuccess");
    EXPECT_THAT(screen.log, Contains("server stops"));
    EXPECT_EQ(player().announcements.size(), 1u) << "who has read it gets nothing more";

    Core::destroy();
    ASSERT_TRUE(comeHome());
    settle();
    lookAt("eventPaymentSuccess");
    EXPECT_EQ(user.resources().diamonds(), before + 5);
    EXPECT_THAT(player().announcements, IsEmpty());

    announce(47, 5);
    player().announcements[0].areGiftsTaken = true; // The answer was lost with the last session.
    settle();
    lookAt("eventPaymentSuccess");
    EXPECT_THAT(player().announcements, IsEmpty());
}

TEST_F(EventsTest, AnotherScreenThatComesFirstOnlyDelaysIt) {
    ASSERT_TRUE(comeHome());
    screens.isQuick = false; // Screens take their time.
    announce(47);
    settle();
    open("shop"); // The player was faster.
    screens.finishHiding();
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "shop");
    screens.isQuick = true;
    open("main");
    lookAt("eventPaymentSuccess");
}

TEST_F(EventsTest, WhatWasBoughtComesBeforeTheOthers) {
    ASSERT_TRUE(comeHome());
    announce(48);
    announce(58);
    settle();
    announce(47); // Urgent, in the turn of the others.
    settle();
    lookAt("eventPaymentCompensation");
    ASSERT_EQ(ScreenManager::getInstance().currentScreenName(), "eventPaymentSuccess");

    std::optional<Turn> chest;
    PopupWindowManager::getInstance().addPopupToQueue(
        PopupWindowTypes::TYPE_OPEN_CHEST, {listener.get(), [&](const Turn& turn) { chest = turn; }});
    ScreenManager::getInstance().closeScreenByName("eventPaymentSuccess");
    manager.handleCloseCurrentEventWindow();
    manager.endTurn();
    PopupWindowManager::getInstance().forceShowPopup(PopupWindowTypes::TYPE_OPEN_CHEST);
    EXPECT_TRUE(chest);
    settle();
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "main");
    chest.reset();
    lookAt("eventWithRewards");
}

// --- News ---

TEST_F(WorldTest, ImportantNewsOpenByThemselvesUntilTheyAreRead) {
    areNewsRead = false;
    ASSERT_TRUE(comeHome());
    settle();
    auto& manager = NewsManager::getInstance();
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "news");
    auto news = manager.filterAndGetActualNews();
    ASSERT_GE(news.size(), 3u);
    EXPECT_EQ(manager.getFirstImportantUnreadNews(), news[0]);

    const int coins = user.resources().coins();
    manager.readNews(news[0]);
    manager.getNewsRewards(news[0]);
    manager.getNewsRewards(news[0]);
    settle();
    EXPECT_GT(user.resources().coins(), coins);
    ScreenManager::getInstance().closeScreenByName("news");
    settle();
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "main");

    // The server's trouble says nothing about the news; any other refusal means that it is gone.
    news = manager.filterAndGetActualNews();
    server.misbehave<events::readNews>({.times = 1, .errorCode = -401});
    manager.readNews(news[1]);
    settle();
    EXPECT_FALSE(news[1]->isRead());
    EXPECT_THAT(manager.filterAndGetActualNews(), Contains(news[1]));
    server.misbehave<events::getNewsRewards>({.times = 1, .errorCode = -1});
    manager.getNewsRewards(news[1]);
    settle();
    EXPECT_THAT(manager.filterAndGetActualNews(), Not(Contains(news[1])));
    EXPECT_THAT(screen.log, ElementsAre("server stops", "news expired"));
}

TEST_F(WorldTest, NewsLeadOnHoweverLongTheirAddressIs) {
    ASSERT_TRUE(comeHome());
    const std::string address = "https://" + std::string(200'000, 'a'); // No program can be given as much.
    const std::string content = R"({"button": {"label": "Go", "url": {"11": ")" + address + R"("}}})";
    game::data::UserNewsData::Message message;
    message.set_content(R"({"en": )" + content + R"(, "ru": )" + content + "}");
    const auto news = std::make_shared<game::data::UserNewsData>(message);
    ASSERT_EQ(news->contentData().buttonUrl.size(), address.size());
    NewsManager::getInstance().handleNewsAction(news);
}

// --- Quests ---

TEST_F(WorldTest, AQuestOfTheDayIsDoneAndPaidOnce) {
    ASSERT_TRUE(comeHome());
    auto& manager = DailyQuestsManager::getInstance();
    manager.updateQuests();
    settle();
    ASSERT_EQ(manager.dailyQuests().size(), 3u);
    EXPECT_FALSE(manager.completedQuestsIndicator().haveChanges());

    order("quests", "done");
    EXPECT_TRUE(manager.completedQuestsIndicator().haveChanges());
    const int questId = manager.dailyQuests()[1].quest_id();
    manager.requestFinishDailyQuest(questId);
    settle();
    EXPECT_EQ(manager.dailyQuests().size(), 2u);
    EXPECT_TRUE(screens.made.contains(ScreenNames::EVENT_WITH_REWARDS)) << "it brings its reward";
    manager.requestFinishDailyQuest(questId);
    settle();
    EXPECT_EQ(manager.dailyQuests().size(), 2u);
    EXPECT_THAT(screen.log, Contains(testing::HasSubstr("NoSuchQuest")));
}

TEST_F(WorldTest, aServerThatHasNothingNewYetIsAskedNowAndThen) {
    namespace daily = proto::daily;
    namespace rating = proto::rating;
    std::map<std::string, int> asked;
    server.on<daily::getDailyQuestsAndTimer>([&](auto&, const auto&, auto& answer) {
        ++asked["quests"];
        answer.set_update_backtimer(0);
    });
    server.on<daily::checkTime>([&](auto&, const auto&, auto& answer) {
        ++asked["wheels"];
        answer.set_next_backtimer(0);
    });
    server.on<rating::getUserRating>([&](auto&, const auto&, auto& answer) {
        ++asked["rating"];
        answer.set_top_reduce_backtimer(0);
    });
    server.on<rating::getMiniRatingInfo>([&](auto&, const auto&, auto& answer) {
        ++asked["races"];
        answer.mutable_mini_rating_info()->set_backtimer(0);
    });
    server.on<proto::services::getPersonalOptions>([&](auto&, const auto&, auto& answer) {
        ++asked["offers"];
        auto& option = *answer.add_personal_options();
        option.set_option_id(46);
        option.set_backtimer(0);
    });
    ASSERT_TRUE(comeHome());
    DailyQuestsManager::getInstance().updateQuests();
    BillingManager::getInstance().updatePersonalOptions();
    for (int second = 0; second < 35; ++second)
        passSeconds(1);
    for (const auto& [what, times] : asked) {
        EXPECT_GT(times, 2) << "nobody has forgotten it: " << what;
        EXPECT_LT(times, 10) << what;
    }
}

// --- Tournaments ---

TEST_F(WorldTest, ATournamentRunsThroughItsPhasesAndPays) {
    ASSERT_TRUE(comeHome());
    auto& manager = TournamentManager::getInstance();
    auto& tournament = server.world().tournament;
    settle();
    EXPECT_TRUE(manager.isTournamentActive());
    EXPECT_EQ(manager.topUsers().size(), 10);
    EXPECT_FALSE(manager.isParticipant());

    const int before = user.resources().diamonds();
    EXPECT_EQ(tournament.enter(player()), 0);
    tournament.countDuel(player(), true);
    manager.updateInfoFull();
    settle();
    EXPECT_EQ(user.resources().diamonds(), before - manager.entryPrice().diamonds());
    EXPECT_TRUE(manager.isParticipant());
    EXPECT_EQ(manager.winSeries(), 1);

    order("tournament", "quick");
    manager.updateInfoFull();
    settle();
    EXPECT_LE(manager.tournamentFinishCountdown()->countdown(), 120);
    passSeconds(122); // It asks by itself.
    EXPECT_FALSE(manager.isTournamentActive());
    EXPECT_FALSE(manager.isParticipant());
    EXPECT_EQ(player().announcements.size(), 2u) << "what the attempt and the place have brought";
    passSeconds(122);
    EXPECT_TRUE(manager.isTournamentActive());
}

TEST_F(WorldTest, TheTournamentsShopTakesWhatItSaysAndNothingForWhatCanNotBePaid) {
    ASSERT_TRUE(comeHome());
    auto& manager = TournamentShopManager::getInstance();
    settle();
    ASSERT_FALSE(manager.items().empty());
    player().balance.assign(10, 1000);
    user.requestGetBalance();
    settle();
    const auto found =
        std::ranges::find_if(manager.items(), [&](const auto& item) { return user.hasResources(item->price()); });
    ASSERT_NE(found, manager.items().end());
    const auto cheapest = *found; // Each purchase renews the shelf.
    auto expected = user.resources();
    expected.subtraction(cheapest->price());
    std::string heard;
    const auto hear = [&](const char* what) {
        return TournamentShopManager::Handler{listener.get(), [&heard, what] { heard += what; }};
    };
    manager.buyItem(cheapest, hear("bought "), hear("refused "));
    settle();
    EXPECT_TRUE(user.resources().isEqual(expected));

    player().balance.assign(player().balance.size(), 0);
    manager.buyItem(cheapest, hear("bought "), hear("refused "));
    settle();
    EXPECT_EQ(heard, "bought refused ");
    EXPECT_THAT(screen.log, Contains(testing::HasSubstr("not enough")));
}

// --- Adverts ---

class AdvertsTest : public WorldTest {
protected:
    AdvertisingManager& manager = AdvertisingManager::getInstance();
    std::shared_ptr<platform::LocalRewardedVideoService> service =
        platform::create<platform::LocalRewardedVideoService>();

    AdvertsTest() {
        platform::Application::getInstance().setDescriptor({{"webHost", web.address()}});
        platform::RewardedVideoService::install(service);
        web.setAdvertsListener([this](const auto& fields) { sandbox::game::rewardVideo(server, fields); });
    }
    ~AdvertsTest() override {
        platform::RewardedVideoService::install(nullptr);
        platform::Application::getInstance().setDescriptor({});
    }
};

TEST_F(AdvertsTest, AVideoBringsItsRewardAndTheGameWaitsForIt) {
    ASSERT_TRUE(comeHome());
    settle();
    EXPECT_FALSE(manager.canWatchVideoAtPlace("elsewhere"));
    ASSERT_TRUE(manager.canWatchVideoAtPlace("slots"));
    manager.watchVideoAtPlace("slots");
    EXPECT_FALSE(game.locks.state().isTouchable);
    EXPECT_FALSE(manager.canWatchVideoAtPlace("main")) << "one at a time";

    loop.advance(platform::LocalRewardedVideoService::VIDEO_MILLISECONDS);
    EXPECT_TRUE(until([&] { return EventsManager::getInstance().currentEvent() != nullptr; }));
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "eventRewardedVideo");
    manager.processVideoRewardDataFromServer();
    EXPECT_TRUE(game.locks.state().isTouchable);
    EXPECT_FALSE(manager.canWatchVideoAtPlace("slots")) << "once a day";
    EXPECT_TRUE(manager.canWatchVideoAtPlace("main"));
    const auto noteOffer = [this] {
        if (manager.canWatchVideoAtPlace("slots"))
            screen.log.emplace_back("a video");
    };
    manager.addEventListener(AdvertisingManager::EVENT_VIDEO_AD_CHANGED, {listener.get(), noteOffer});
    clock->advance(86'400'000);
    corelib::StageProvider::reactivate();
    EXPECT_THAT(screen.log, Contains("a video")) << "who keeps the game in his pocket finds another day";
}

TEST_F(AdvertsTest, WithoutARewardTheGameGoesOnToo) {
    ASSERT_TRUE(comeHome());
    service->isClosedEarly = true;
    manager.watchVideoAtPlace("main");
    loop.advance(platform::LocalRewardedVideoService::VIDEO_MILLISECONDS);
    settle();
    EXPECT_FALSE(game.locks.state().isTouchable);
    display::FrameClock::game().advance(11);
    settle(); // Was there a reward of which nobody has told?
    display::FrameClock::game().advance(1);
    EXPECT_TRUE(game.locks.state().isTouchable);

    service->mood = platform::StandIn::Mood::REFUSING;
    manager.watchVideoAtPlace("main");
    settle();
    EXPECT_TRUE(game.locks.state().isTouchable);

    Core::destroy(); // Somebody else plays on this device.
    corelib::GameCookie::setValue("deviceKey", "", corelib::GameCookie::SCOPE_AUTH);
    ASSERT_TRUE(comeHome());
    EXPECT_EQ(service->calls.back(), "user " + std::to_string(user.userId()));
}

// --- How do you like the game? ---

TEST_F(WorldTest, WhoWinsIsAskedHowHeLikesTheGameUntilHeHasAnswered) {
    auto& manager = RateGameManager::getInstance();
    manager.setEnabled(true);
    proto::combat::GameOverEvent event;
    const auto fight = [&](int count, bool isWon) {
        event.set_won(isWon);
        for (int i = 0; i < count; ++i)
            game::core::CombatManagerEvent::dispatcher().dispatchEventWith(
                game::core::CombatManagerEvent::GAME_OVER, false, event);
    };
    ASSERT_TRUE(comeHome());
    fight(3, true);
    EXPECT_THAT(screen.log, Not(Contains("rate the game"))) << "too early: nobody knows the game at level 1";

    proto::main::SkillCacheChangedEvent level;
    level.mutable_skill_cache_info()->set_strength(4);
    server.tell(user.userId(), level);
    settle();
    fight(2, true);
    fight(5, false);
    EXPECT_THAT(screen.log, Not(Contains("rate the game")));
    fight(1, true);
    EXPECT_THAT(screen.log, Contains("rate the game"));

    manager.confirmRating(5);
    EXPECT_TRUE(manager.isGoodRating());
    manager.rateInStore();
    screen.closeRateGame();
    EXPECT_EQ(store->visits, 1);
    screen.log.clear();
    Core::destroy();
    ASSERT_TRUE(comeHome());
    fight(9, true);
    EXPECT_THAT(screen.log, Not(Contains("rate the game")));
    EXPECT_EQ(manager.status(), RateGameStatus::STATUS_LIKE_WITH_RATE_IN_STORE);
}

} // namespace
