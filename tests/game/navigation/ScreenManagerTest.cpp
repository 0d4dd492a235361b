#include "game/navigation/ScreenManager.h"

#include "game/navigation/PopupWindowManager.h"
#include "platform/Error.h"
#include "platform/Loop.h"
#include "tests/game/navigation/Screens.h"

#include <gtest/gtest.h>

#include <functional>

using namespace game::navigation;

namespace {

using Log = std::vector<std::string>;
using tests::Screens;

class ScreenManagerTest : public testing::Test {
protected:
    platform::Loop loop{std::make_shared<platform::ManualClock>()};
    Screens screens;
    ScreenManager& manager = ScreenManager::getInstance();

    ScreenManagerTest() {
        manager.setScreensContainer(&screens);
        manager.setScreenFactory(&screens);
        manager.init();
    }
    ~ScreenManagerTest() override {
        manager.deinit();
        manager.setScreensContainer(nullptr);
    }
    void open(const std::string& name) {
        manager.openScreenByName(name);
        screens.finishHiding();
    }
};

TEST_F(ScreenManagerTest, ReopenedScreensComeBackToTheTopAsTheyWere) {
    for (const char* name : {"main", "shop", "chests", "shop"})
        open(name);
    EXPECT_EQ(screens.log, (Log{"show main", "show shop", "show chests", "show shop"}));
    EXPECT_FALSE(manager.openScreenByName("unknown"));

    screens.log.clear();
    screens.made["shop"]->agreesToClose = false; // It has pages of its own to go back through.
    manager.handleBackButton();
    EXPECT_EQ(manager.currentScreenName(), "shop");
    screens.made["shop"]->agreesToClose = true;
    manager.handleBackButton();
    screens.finishHiding();
    EXPECT_EQ(screens.log, (Log{"dispose shop", "show chests"}));
    EXPECT_EQ(manager.currentScreenName(), "chests");
}

TEST_F(ScreenManagerTest, TheLastWishWhileAScreenGoesIsTheOneThatIsShown) {
    open("main");
    manager.openScreenByName("shop");
    manager.openScreenByName("chests");
    screens.finishHiding();
    EXPECT_EQ(manager.currentScreenName(), "chests");
    EXPECT_FALSE(screens.made.contains("shop"));

    // The session ends while a screen goes: its end belongs to the past.
    manager.openScreenByName("shop");
    const auto lateEnd = screens.hidden;
    manager.deinit();
    manager.init();
    screens.log.clear();
    lateEnd();
    EXPECT_EQ(screens.log, Log{});
    EXPECT_EQ(manager.currentScreenName(), "");
}

TEST_F(ScreenManagerTest, TheFirstScreenIsThereThoughTheNextIsWishedForWhileItComes) {
    open("who plays");
    manager.closeScreenByName("who plays");
    manager.openScreenByName("main");
    manager.openScreenByName("duel");
    screens.finishHiding();
    EXPECT_EQ(screens.shown->screenName(), "duel");
    manager.handleBackButton();
    screens.finishHiding();
    ASSERT_TRUE(screens.shown) << "he stands before nothing";
    EXPECT_EQ(screens.shown->screenName(), "main");
}

TEST_F(ScreenManagerTest, WhatFollowsAScreenThatClosesDoesNotFollowIntoTheNextSession) {
    const auto params = std::make_shared<BaseScreenParams>();
    params->closeCallback = {&manager, [&] { manager.openScreenByName("chest"); }}; // One chest after another.
    manager.openScreenByName("chest", params);
    screens.finishHiding();
    manager.deinit();
    manager.init();
    ASSERT_FALSE(screens.hidden);
    open("main");
    EXPECT_EQ(screens.shown->screenName(), "main");
}

TEST_F(ScreenManagerTest, WhatCanNotBeMadeLeavesThePlayerWhereHeWas) {
    open("main");
    open("broken");
    EXPECT_EQ(screens.shown->screenName(), "main");
}

TEST_F(ScreenManagerTest, AScreenThatBreaksAsItGoesHoldsUpNobody) {
    open("main");
    open("fragile");
    manager.handleBackButton();
    screens.finishHiding();
    open("shop");
    EXPECT_EQ(screens.shown->screenName(), "shop");

    open("fragile");
    manager.deinit();
    manager.init();
    open("main");
    EXPECT_EQ(screens.shown->screenName(), "main");
}

// --- Pop-ups ---

class PopupsTest : public ScreenManagerTest {
protected:
    using enum PopupWindowTypes;
    PopupWindowManager& popups = PopupWindowManager::getInstance();
    Log log;
    std::map<std::string, Turn> turns; ///< Of what is before the player.

    PopupsTest() {
        popups.init();
        popups.activate();
        open("main");
    }
    ~PopupsTest() override { popups.deinit(); }

    /// What is before the player is thrown away; what follows may come at once.
    void dropTurns() { std::exchange(turns, {}); }

    PopupWindowManager::Show window(const std::string& name) {
        return popups.whileAlive([this, name](const Turn& turn) {
            log.push_back(name);
            turns[name] = turn;
        });
    }
    /// One that takes a whole screen.
    PopupWindowManager::Show screen(const std::string& name) {
        return popups.whileAlive([this, name](const Turn& turn) {
            log.push_back(name);
            const auto params = std::make_shared<BaseScreenParams>();
            params->closeCallback = [turn] { turn.complete(); };
            manager.openScreenByName(name, params);
        });
    }
};

TEST_F(PopupsTest, TheyWaitForAScreenThatAdmitsThemAndGoByKind) {
    open("shop");
    const auto rate = window("rate");
    popups.addPopupToQueue(TYPE_RATE_GAME, rate);
    popups.addPopupToQueue(TYPE_RATE_GAME, rate); // Twice is once.
    popups.addPopupToQueue(TYPE_OPEN_CHEST, window("chest"));
    EXPECT_EQ(log, Log{});
    open("main");
    EXPECT_EQ(log, (Log{"chest"}));
    popups.addPopupToQueue(TYPE_IMPORTANT_NEWS, window("news"));
    popups.forceShowPopup(TYPE_IMPORTANT_NEWS);
    EXPECT_EQ(log.size(), 1u) << "one at a time";
    turns["chest"].complete();
    turns["chest"].complete();
    EXPECT_EQ(log, (Log{"chest", "news"}));
    dropTurns();
    EXPECT_EQ(log, (Log{"chest", "news", "rate"}));

    // What the player opens himself is not interrupted either.
    dropTurns();
    turns["own"] = popups.takeTurn(TYPE_OPEN_CHEST);
    popups.addPopupToQueue(TYPE_EVENT, window("event"));
    EXPECT_EQ(log.size(), 3u);
    turns["own"].complete();
    EXPECT_EQ(log.size(), 4u);
}

TEST_F(PopupsTest, TheNextOneComesHoweverAScreenEnds) {
    const std::map<std::string, std::function<void()>> ends{
        {"closed", [&] { manager.closeScreenByName("offer"); }},
        {"closed while it goes for another",
            [&] {
                manager.openScreenByName("shop");
                manager.closeScreenByName("offer");
            }},
        {"closed below others",
            [&] {
                open("shop");
                manager.closeScreenByName("offer");
                manager.closeScreenByName("shop");
            }},
        {"given to somebody else",
            [&] {
                manager.openScreenByName("offer", std::make_shared<BaseScreenParams>());
                manager.closeScreenByName("offer");
            }},
        {"given to somebody else from further up",
            [&] {
                open("shop");
                manager.openScreenByName("offer", std::make_shared<BaseScreenParams>());
                screens.finishHiding();
                open("main");
            }},
    };
    for (const auto& [how, end] : ends) {
        log.clear();
        popups.addPopupToQueue(TYPE_PERSONAL_OPTION, screen("offer"));
        popups.addPopupToQueue(TYPE_RATE_GAME, window("rate"));
        screens.finishHiding();
        ASSERT_EQ(log, (Log{"offer"})) << how;
        end();
        if (screens.hidden)
            screens.finishHiding();
        EXPECT_EQ(log, (Log{"offer", "rate"})) << how;
        dropTurns();
        manager.closeScreenByName("offer");
        open("main");
    }
}

TEST_F(PopupsTest, AScreenThatComesByItselfIsSeenWhenTwoHaveClosedForIt) {
    open("results");
    const auto params = std::make_shared<BaseScreenParams>();
    params->closeCallback = [&] { manager.closeScreenByName("results"); };
    manager.openScreenByName("ladder", params);
    screens.finishHiding();
    popups.addPopupToQueue(TYPE_EVENT, screen("news"));
    manager.handleBackButton();
    while (screens.hidden)
        screens.finishHiding();
    ASSERT_TRUE(screens.shown);
    EXPECT_EQ(screens.shown->screenName(), "news");
}

TEST_F(PopupsTest, WhatFailsOrNeverComesKeepsNobodyWaiting) {
    popups.addPopupToQueue(TYPE_EVENT, {&popups, [] { throw platform::Error("no such event"); }});
    popups.addPopupToQueue(TYPE_EVENT, screen("unknown"));
    popups.addPopupToQueue(TYPE_EVENT, screen("news"));
    manager.openScreenByName("shop"); // The player is faster.
    popups.addPopupToQueue(TYPE_RATE_GAME, window("rate"));
    screens.finishHiding();
    open("main");
    EXPECT_EQ(log, (Log{"unknown", "news", "rate"}));

    // The next session owes nothing to the last one's turns.
    popups.deinit();
    popups.init();
    popups.addPopupToQueue(TYPE_EVENT, window("event"));
    turns.extract("rate");
    popups.addPopupToQueue(TYPE_RATE_GAME, window("another"));
    EXPECT_EQ(log, (Log{"unknown", "news", "rate", "event"}));
}

} // namespace
