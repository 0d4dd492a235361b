#include "game/combat/model/PVPManager.h"
#include "game/core/Core.h"
#include "game/data/EventsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/RateGameManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/header/Header.h"
#include "sandbox/game/modules/Modules.h"
#include "tests/game/main/ClientTest.h"
#include "tests/game/main/FindViews.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <regex>

using game::data::EventsConsts;
using game::managers::EventsManager;
using game::managers::RateGameManager;
using game::managers::RateGameStatus;
using game::navigation::IPlayerWindows;
using game::navigation::ScreenManager;
using game::navigation::ScreenNames;

class EventsTest : public tests::ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause(); // Until the loading screen has gone.
    }
    void beginAnotherSession() {
        game::core::Core::reinit();
        pause();
        ASSERT_TRUE(runToHome());
        pause();
    }
    void announce(const std::string& what) { server->orders().at("announce").second(what); }
    static bool isShown() { return EventsManager::getInstance().isDisplayingEvent(); }
};

TEST_F(EventsTest, whatHappenedIsToldOnceAndNeverBlocksThePlayer) {
    // Who knows no tournaments is not told of them.
    server->findPlayer(game::managers::UserManager::getInstance().userId())->contentLock.clear();
    beginAnotherSession();
    constexpr int AVATAR_TRAINED = 66, NEW_PET = 67, GIFT_OF_THE_DAY = 69, SILVER_LEAGUE = 73;
    for (const int type : {AVATAR_TRAINED, NEW_PET, GIFT_OF_THE_DAY, SILVER_LEAGUE, EventsConsts::ID_SYSTEM_EVENT,
             EventsConsts::ID_NEW_MEDAL, EventsConsts::ID_REWARDED_VIDEO, EventsConsts::ID_PAYMENT_COMPENSATION,
             EventsConsts::ID_SUBSCRIPTION_ACTIVATED, EventsConsts::ID_SUBSCRIPTION_REWARD,
             EventsConsts::ID_REFUND_DISPUTE, EventsConsts::ID_PAYMENT_SUCCESS, EventsConsts::ID_TOURNAMENT_STARTED,
             EventsConsts::ID_TOURNAMENT_PARTICIPANCE, EventsConsts::ID_TOURNAMENT_COMPLETED, EventsConsts::ID_NEW_SKIN,
             EventsConsts::ID_AVATAR_UNLOCKED, EventsConsts::ID_SUBSCRIPTION_EXPIRING}) {
        announce(std::to_string(type));
        ASSERT_TRUE(runUntil([] { return isShown(); })) << type;
        ASSERT_TRUE(runUntil([&] { return isTouchable(); })) << type;
        pause();
        takePicture("event_" + std::to_string(type));
        EXPECT_TRUE(type != EventsConsts::ID_SUBSCRIPTION_EXPIRING || ClientTest::isShown("ends in 11 hours"));
        tap(1450, 970);
        ASSERT_TRUE(runToHome()) << type << shownText();
        pause();
        EXPECT_FALSE(isShown()) << type;
    }
    beginAnotherSession();
    run(2);
    EXPECT_FALSE(isShown()) << "the next session has nothing to tell again";
}

TEST_F(EventsTest, oneFollowsTheOtherWithoutHomeInBetween) {
    for (const char* type : {"66", "69"})
        announce(type);
    const auto isReadable = [this] { return isShown() && isTouchable(); };
    ASSERT_TRUE(runUntil(isReadable));
    game::core::Core::reinit();
    pause();
    ASSERT_TRUE(runUntil(isReadable)) << "nobody has closed the first";
    pause();
    tap(1450, 970);
    const auto isHomeSeen = [this] { return !tests::findViews<game::ui::Header>(display->stage()).empty(); };
    run(0.1);
    EXPECT_FALSE(runUntil([&] { return isHomeSeen() || isReadable(); }) && isHomeSeen());
    pause();
    tap(1450, 970);
    ASSERT_TRUE(runToHome());
    EXPECT_TRUE(isHomeSeen());
}

TEST_F(EventsTest, anotherLanguageReachesWhatIsBeingTold) {
    const std::regex english("(?!Ember)[A-Z][a-z]{3}"); // But for the player's name.
    for (const int type : {EventsConsts::ID_NEW_MEDAL, EventsConsts::ID_SUBSCRIPTION_ACTIVATED,
             EventsConsts::ID_PAYMENT_SUCCESS, EventsConsts::ID_NEW_LEVEL}) {
        SCOPED_TRACE(type);
        announce(std::to_string(type));
        ASSERT_TRUE(runUntil([&] { return isShown() && isTouchable(); }));
        run(2);
        game::dic().chooseLocale("ru");
        EXPECT_TRUE(runUntil([&] { return !std::regex_search(shownText(), english); })) << shownText();
        game::dic().chooseLocale("en");
        EXPECT_TRUE(runUntil([&] { return std::regex_search(shownText(), english); })) << shownText();
        pause();
        tap(1450, 970);
        ASSERT_TRUE(runToHome());
        pause();
    }
}

TEST_F(EventsTest, whoComesBackAfterALongTimeIsNotTooLateForWhatHeGets) {
    announce("66");
    stop();
    clock->advance(8 * 86'400'000LL);
    start();
    ASSERT_TRUE(runUntil([this] { return game::core::Core::exists() && isShown() && isTouchable(); }));
    pause();
    tap(1450, 970);
    pause();
    EXPECT_FALSE(ClientTest::isShown("Too late"));
}

TEST_F(EventsTest, aNewLevelIsCelebrated) {
    announce(std::to_string(EventsConsts::ID_NEW_LEVEL));
    ASSERT_TRUE(runUntil([] { return toolkit::PopupOrganizer::hasOpenObjects(); }));
    run(0.5);
    takePicture("level_begins");
    run(1.5);
    takePicture("level");
    tap(860, 600);
    pause();
    EXPECT_FALSE(toolkit::PopupOrganizer::hasOpenObjects());
    EXPECT_FALSE(isShown());
}

TEST_F(EventsTest, whatElseComesByItselfWaitsForANewLevel) {
    auto& state = game::core::Core::userState();
    state.setInCombat(true);
    ScreenManager::getInstance().openScreenByName(ScreenNames::SETTINGS);
    announce(std::to_string(EventsConsts::ID_NEW_LEVEL));
    server->orders().at("offer").second("46");
    run(5);
    ASSERT_FALSE(isShown());
    state.setInCombat(false);
    ScreenManager::getInstance().closeScreenByName(ScreenNames::SETTINGS);
    ASSERT_TRUE(runUntil([] { return toolkit::PopupOrganizer::hasOpenObjects(); }));
    run(3);
    EXPECT_FALSE(ClientTest::isShown("The wanderer's bag")) << shownText();
    tap(860, 600);
    EXPECT_TRUE(runToText("The wanderer's bag"));
}

TEST_F(EventsTest, whatIsToldDuringASearchComesWhenThePlayerHasGivenItUp) {
    setLine("tram");
    server->orders().at("search").second("nobody");
    game::combat::PVPManager::getInstance().startArenaCombat();
    run(3);
    announce(std::to_string(EventsConsts::ID_REWARDED_VIDEO));
    run(2);
    press(platform::Key::BACK);
    EXPECT_TRUE(runUntil([] { return isShown(); }, 10));
    EXPECT_TRUE(goHome());
    server->orders().at("chest").second("502");
    EXPECT_TRUE(
        runUntil([] { return ScreenManager::getInstance().currentScreenName() == ScreenNames::OPEN_CHEST; }, 10));
}

TEST_F(EventsTest, aLevelOfWhichNothingIsKnownHoldsNobodyUp) {
    auto& player = *server->findPlayer(game::managers::UserManager::getInstance().userId());
    sandbox::game::announce(*server, player, {.typeId = EventsConsts::ID_NEW_LEVEL, .numbers = {4711}});
    run(2);
    EXPECT_FALSE(isShown());
    EXPECT_TRUE(isTouchable());
    announce(std::to_string(EventsConsts::ID_NEW_MEDAL));
    EXPECT_TRUE(runUntil([] { return isShown(); }));
}

TEST_F(EventsTest, whoLikesTheGameIsAskedToSaySo) {
    auto& manager = RateGameManager::getInstance();
    const auto open = [&] {
        IPlayerWindows::getInstance().showRateGame({});
        pause();
    };
    open();
    takePicture("rate_stars");
    tap("Tell"); // Not before there are stars.
    EXPECT_EQ(manager.status(), RateGameStatus::STATUS_UNKNOWN);
    tap(990, 530);
    run(0.5);
    takePicture("rate_stars_chosen");
    tap("Tell");
    run(0.5);
    takePicture("rate_store");
    tap("Later");
    pause();
    EXPECT_FALSE(toolkit::PopupOrganizer::hasOpenObjects());
    EXPECT_EQ(manager.status(), RateGameStatus::STATUS_LIKE_WITH_LATER_RATE);

    manager.pushStatus(RateGameStatus::STATUS_UNKNOWN);
    open();
    tap(595, 530);
    tap("Tell");
    run(0.5);
    tap(860, 540);
    type("More islands!");
    takePicture("rate_feedback");
    tap("Send");
    run(0.5);
    EXPECT_EQ(manager.status(), RateGameStatus::STATUS_DISLIKE_WITH_FEEDBACK);
    EXPECT_TRUE(ClientTest::isShown("Thank you!"));
    run(4);
    EXPECT_FALSE(toolkit::PopupOrganizer::hasOpenObjects());
}
