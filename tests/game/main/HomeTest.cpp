#include "corelib/console/Console.h"
#include "display/Image.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/main/Main.h"
#include "game/managers/UserManager.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/ScreenManager.h"
#include "game/ui/windows/NoticeWindows.h"
#include "platform/Application.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/ClientTest.h"
#include "tests/game/main/FindViews.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <algorithm>
#include <filesystem>

using game::core::Core;
using game::dictionary::DictionariesManager;
using game::managers::UserManager;
using game::navigation::IPlayerWindows;
using toolkit::PopupOrganizer;

class HomeTest : public tests::ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause(); // Until the loading screen has gone.
    }
};

TEST_F(HomeTest, aNewPlayerIsWelcomeAndKnownTheNextTime) {
    takePicture("home");
    const std::string nick = UserManager::getInstance().nick();
    EXPECT_TRUE(isShown(nick));
    EXPECT_TRUE(isShown("1500"));
    stop();
    start();
    ASSERT_TRUE(runToHome());
    EXPECT_EQ(UserManager::getInstance().nick(), nick);
}

TEST_F(HomeTest, itsTextsAndItsArtAreThereAtOnce) {
    stop();
    start();
    ASSERT_TRUE(runToText("News"));
    EXPECT_EQ(missingPictures(), 0);
}

TEST_F(HomeTest, doesNotWaitForTheArtOfOtherScreens) {
    provoke("Error while downloading file");
    for (const char* atlas : {"rooms", "things", "shop", "combat"}) {
        stop();
        std::filesystem::remove_all(folder + "/storage");
        webHost.behave();
        webHost.misbehave("/static/assets/" + std::string(atlas) + "/atlas", {.isSilent = true});
        start();
        ASSERT_TRUE(runToHome()) << atlas;
        EXPECT_TRUE(runUntil([this] { return missingPictures() == 0; })) << atlas;
    }
}

TEST_F(HomeTest, whoseFilesComeSlowlySeesThemCome) {
    stop();
    std::filesystem::remove_all(folder + "/storage");
    webHost.misbehave(webHost.STATIC, {.bytesPerSecond = 500'000});
    start(2520, 1080); // No phone is longer.
    run(2);
    takePicture("loading");
    const auto& screen = display->overlay();
    const auto pictures = tests::findViews<display::Image>(screen);
    EXPECT_TRUE(std::ranges::any_of(pictures, [&](const auto* picture) {
        const auto area = picture->bounds(&screen);
        return area.x <= 0 && area.x + area.width >= screen.width();
    })) << "It is seen from edge to edge";
    EXPECT_NE(game::navigation::ScreenManager::getInstance().currentScreenName(), "main");
    EXPECT_TRUE(runToHome());
}

TEST_F(HomeTest, windowsOpenWholeAndGoWithTheBackKey) {
    const std::map<std::string, std::function<void()>> windows{
        {"error", [] { Core::windows().showError("std::logic_error: example at Example.cpp"); }},
        {"soft_stop", [] { IPlayerWindows::getInstance().showSoftStopNotice(); }},
        {"stop_mode", [] { Core::windows().showServerSoftStop(); }},
        {"no_coins", [] { Core::windows().showNotEnoughResource(1); }},
        {"locked", [] { IPlayerWindows::getInstance().showLockedContent(8); }},
    };
    for (const auto& [name, open] : windows) {
        open();
        EXPECT_TRUE(runUntil([&] { return PopupOrganizer::hasOpenObjects() && isTouchable(); })) << name;
        pause();
        takePicture("window_" + name);
        press(platform::Key::BACK);
        pause();
        EXPECT_FALSE(PopupOrganizer::hasOpenObjects()) << name;
    }
    IPlayerWindows::getInstance().showLockedContent(4711);
    pause();
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects()) << "of what nobody knows there is nothing to tell";

    press(platform::Key::BACK);
    pause();
    takePicture("window_exit");
    EXPECT_TRUE(isShown("Leave the islands already?"));
    press(platform::Key::BACK);
    pause();
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects());
}

TEST_F(HomeTest, theArrowAndTheBackKeyTogetherGoBackOnce) {
    tap("News");
    ASSERT_TRUE(runToText("Time left: 4 days"));
    pause();
    finger(platform::PointerEvent::DOWN, ARROW);
    run(0.05);
    press(platform::Key::BACK);
    finger(platform::PointerEvent::UP, ARROW);
    EXPECT_TRUE(runToHome(3)) << "home itself is closed";
}

TEST_F(HomeTest, theLanguageChangesInPlace) {
    EXPECT_TRUE(isShown("News"));
    DictionariesManager::getInstance().chooseLocale("ru");
    ASSERT_TRUE(runUntil([&] { return isShown("Новости"); }));
    EXPECT_FALSE(isShown("News"));
    EXPECT_TRUE(isTouchable());
    pause();
    takePicture("home_ru");
}

TEST_F(HomeTest, theServerGoesAndComesBack) {
    const auto nick = UserManager::getInstance().nick();
    stopServer();
    ASSERT_TRUE(runUntil([&] { return !isTouchable(); }));
    pause();
    takePicture("no_server");
    press(platform::Key::BACK);
    run(60);
    EXPECT_FALSE(isTouchable());
    startServer();
    ASSERT_TRUE(runUntil([&] { return isTouchable(); }, 120));
    pause();
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects());
    EXPECT_EQ(UserManager::getInstance().nick(), nick);
    takePicture("server_back");
}

TEST_F(HomeTest, whoPlaysIsAskedWhereNoPlatformKnows) {
    const int firstUser = UserManager::getInstance().userId();
    {
        sandbox::game::Ledger(*server, *server->findPlayer(firstUser))
            .setTrigger(sandbox::game::Trigger::WINS_IN_ROW, 3);
    }
    EXPECT_TRUE(runToText("Wins in a row: 3"));
    stop();
    createMain = game::main::createDeveloperMain;
    start();
    ASSERT_TRUE(runToText("enter key"));
    pause();
    takePicture("dev_enter");
    tap("Registration");
    ASSERT_TRUE(runToHome()) << shownText();
    const int secondUser = UserManager::getInstance().userId();
    EXPECT_NE(secondUser, firstUser);
    EXPECT_TRUE(isShown("Wins in a row: 0")) << "what the first one did is not the second one's";

    Core::reinit();
    ASSERT_TRUE(runToText("enter key")) << "each session begins like this";
    pause();
    tap("Login"); // With the key that this device was given.
    ASSERT_TRUE(runToHome()) << shownText();
    EXPECT_EQ(UserManager::getInstance().userId(), secondUser);
}

TEST_F(HomeTest, theConsoleEndsASessionBeginsOneAndOpensScreens) {
    using corelib::Console;
    Console::executeCommand("debug game screens");
    const auto& screens = game::navigation::ScreenManager::getInstance();
    EXPECT_TRUE(runUntil([&] { return screens.currentScreenName() == "news"; }));
    for (const char* below : {"medals", "rating", "main"}) {
        goBack();
        EXPECT_TRUE(runUntil([&] { return screens.currentScreenName() == below; })) << below;
    }
    Console::executeCommand("debug core deinit");
    pause();
    EXPECT_EQ(screens.currentScreenName(), "");
    Console::executeCommand("debug core init");
    EXPECT_TRUE(runToHome());
    Console::executeCommand("debug core init"); // Though one is running.
    EXPECT_TRUE(runToHome());
}

TEST_F(HomeTest, anHourInTheBackgroundIsNoBreak) {
    platform::Application::getInstance().setActive(false);
    run(3600);
    platform::Application::getInstance().setActive(true);
    run(3); // The picture moves again when the window is back at its speed.
    ASSERT_TRUE(runToHome());
    IPlayerWindows::getInstance().showLockedContent(8);
    pause();
    EXPECT_TRUE(PopupOrganizer::hasOpenObjects());
}

TEST_F(HomeTest, eachButtonLeadsToItsScreenOrSaysWhatOpensIt) {
    struct Button {
        std::string text; ///< Or where it is, if it is a picture.
        const char* screen;
        bool isLocked = false; ///< For who is new here.
        display::Point place{};
    };
    const std::vector<Button> buttons{{"News", "news"}, {"Medals", "medals"}, {"Tournament", "tournament", true},
        {"Rating", "rating"}, {"Races", "miniRatings", true}, {"", "user", false, {1450, 960}}, {"Adventure", "pveMap"},
        {"Wins in a row: 0", "streakInfo"}, {"", "shop", false, {110, 950}}};
    const auto& screens = game::navigation::ScreenManager::getInstance();
    for (const bool isNew : {true, false}) {
        for (const auto& [text, screen, isLocked, place] : buttons) {
            if (text.empty())
                tap(place.x, place.y);
            else
                tap(text);
            pause();
            EXPECT_EQ(screens.currentScreenName(), isNew && isLocked ? "main" : screen) << screen;
            EXPECT_EQ(PopupOrganizer::hasOpenObjects(), isNew && isLocked) << screen;
            closeWindows();
            ASSERT_TRUE(goHome()) << screen;
            run(0.5);
        }
        server->findPlayer(UserManager::getInstance().userId())->contentLock.clear();
        Core::reinit();
        pause();
        ASSERT_TRUE(runToHome());
        pause();
    }
}

TEST_F(HomeTest, everythingCanBeTapped) {
    const auto isHome = [] { return game::navigation::ScreenManager::getInstance().currentScreenName() == "main"; };
    for (double y = 20; y < 1080; y += 100)
        for (double x = 20; x < 1720; x += 100) {
            tap(x, y);
            run(0.6);
            if (PopupOrganizer::hasOpenObjects() || !isHome()) {
                press(platform::Key::BACK);
                run(0.6);
            }
        }
    EXPECT_TRUE(isTouchable());
    EXPECT_TRUE(isHome());
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects());
}

TEST_F(HomeTest, isThereForWhoGoesBackOnceTooOften) {
    auto& screens = game::navigation::ScreenManager::getInstance();
    screens.openScreenByName("medals");
    ASSERT_TRUE(runToScreen("medals"));
    touch(ARROW.x, ARROW.y);
    Core::game().inputLocks().releaseAll(); // As whenever an answer fails.
    touch(ARROW.x, ARROW.y);
    run(1);
    EXPECT_EQ(screens.currentScreenName(), "main") << "nothing would ever come again";
}

TEST_F(HomeTest, comesWhenNoOtherScreenIsLeft) {
    auto& screens = game::navigation::ScreenManager::getInstance();
    screens.openScreenByName("medals");
    ASSERT_TRUE(runToScreen("medals"));
    screens.closeScreenByName("main");
    goBack();
    EXPECT_TRUE(runToScreen("main", 5)) << "he would stand before nothing";
}
