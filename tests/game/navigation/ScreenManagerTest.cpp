#include "game/navigation/ScreenManager.h"

#include "game/navigation/PopupWindowManager.h"
#include "platform/Error.h"
#include "platform/Loop.h"
#include "tests/game/navigation/Screens.h"

#include <gtest/gtest.h>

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

TEST_F(ScreenManagerTest, WhatCanNotBeShownKeepsNobodyWaiting) {
    open("main");
    open("broken");
    EXPECT_EQ(screens.shown->screenName(), "main");

    auto& popups = PopupWindowManager::getInstance();
    popups.init();
    bool isShown = false;
    popups.addPopupToQueue(PopupWindowTypes::TYPE_EVENT, {&popups, [] { throw platform::Error("no such event"); }});
    popups.addPopupToQueue(PopupWindowTypes::TYPE_RATE_GAME, {&popups, [&] { isShown = true; }});
    EXPECT_TRUE(isShown);
    popups.deinit();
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

TEST_F(ScreenManagerTest, PopupsWaitForTheMainScreenAndGoByKind) {
    auto& popups = PopupWindowManager::getInstance();
    popups.init();
    popups.activate();
    Log log;
    const auto show = [&](const char* name) {
        return PopupWindowManager::Show{&popups, [&log, name] { log.emplace_back(name); }};
    };
    const auto rate = show("rate");
    const auto news = show("news");
    const auto chest = show("chest");

    open("shop");
    popups.addPopupToQueue(PopupWindowTypes::TYPE_RATE_GAME, rate);
    popups.addPopupToQueue(PopupWindowTypes::TYPE_RATE_GAME, rate); // Twice is once.
    popups.addPopupToQueue(PopupWindowTypes::TYPE_OPEN_CHEST, chest);
    EXPECT_EQ(log, Log{});
    open("main");
    EXPECT_EQ(log, (Log{"chest"}));
    popups.addPopupToQueue(PopupWindowTypes::TYPE_IMPORTANT_NEWS, news);
    EXPECT_EQ(log.size(), 1u) << "one at a time";
    popups.popupClosed(PopupWindowTypes::TYPE_OPEN_CHEST, chest);
    popups.popupClosed(PopupWindowTypes::TYPE_IMPORTANT_NEWS, news);
    popups.popupClosed(PopupWindowTypes::TYPE_RATE_GAME, rate);
    EXPECT_EQ(log, (Log{"chest", "news", "rate"}));
    popups.deinit();
}

} // namespace
