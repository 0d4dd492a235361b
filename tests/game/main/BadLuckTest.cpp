#include "display/Display.h"
#include "game/core/Core.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/auth.pb.h"
#include "proto/daily.pb.h"
#include "tests/game/main/UnluckyClient.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <filesystem>

using game::core::Core;
using game::managers::UserManager;
using sandbox::web::WebHost;
using toolkit::PopupOrganizer;

/// A hundred faults in a row, the same for each seed.
class BadLuckTest : public tests::UnluckyClient, public testing::WithParamInterface<unsigned> {
protected:
    BadLuckTest() : UnluckyClient(GetParam()) {}
};

TEST_P(BadLuckTest, endsOnAHomeScreenThatWorks) {
    provoke();
    start();
    for (int i = 0; i < 100; ++i)
        sufferSomething();
    everythingIsWellAgain();
    startAgainIfAsked();
    ASSERT_TRUE(goHome(150)) << shownText() << "\nafter " << faults;
    run(3);
    closeWindows();
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects()) << shownText();
    ASSERT_TRUE(isTouchable()) << "after " << faults;

    expectBothSidesToAgree();
    EXPECT_TRUE(isShown(UserManager::getInstance().nick())) << shownText();
    tap(765, 960); // The tournament is still locked, and a window says so.
    pause();
    EXPECT_TRUE(PopupOrganizer::hasOpenObjects()) << shownText() << "\nafter " << faults;
}

INSTANTIATE_TEST_SUITE_P(Seeds, BadLuckTest, testing::Range(1u, 4u));

class TroubledStartTest : public tests::ClientTest {
protected:
    TroubledStartTest() { provoke(); }

    void refuseLogins(int code) {
        server->misbehave<proto::auth::loginByDevice>({.errorCode = code});
        server->misbehave<proto::auth::loginSocial>({.errorCode = code});
    }
};

TEST_F(TroubledStartTest, theGameSaysWhatItWaitsForAndGoesOn) {
    const struct {
        std::function<void()> begin;
        std::string text;
        std::function<void()> end;
    } cases[] = {
        // First: the later starts have their player.
        {[&] { server->misbehave<proto::auth::registerByDevice>({.errorCode = -401}); },
            "The islands can't be reached right now",
            [&] {
                stopServer();
                startServer();
            }},
        {[&] { webHost.close(); }, "There is no internet connection", [&] { webHost.open(); }},
        {[&] {
             webHost.misbehave("/", {.instead = "<html>Welcome to our café! Your room number, please</html>"});
             webHost.misbehave(WebHost::PUBLIC_SITE, {.status = 502}); // It can't pretend to be a secure site.
         },
            "There is no internet connection", [&] { webHost.behave(); }},
        {[&] { stopServer(); }, "Connecting to the islands", [&] { startServer(); }},
        {[&] { refuseLogins(-4); }, "The islands have changed", [&] { server->behave(); }},
        {[&] { refuseLogins(-1); }, "Connecting to the islands", [&] { server->behave(); }},
    };
    for (const auto& [begin, text, end] : cases) {
        begin();
        start();
        EXPECT_TRUE(runToText(text)) << shownText();
        run(10);
        EXPECT_TRUE(isShown(text)) << shownText();
        end();
        EXPECT_TRUE(runToHome()) << text << " stays: " << shownText();
        stop();
    }
}

TEST_F(TroubledStartTest, whatCannotBeMendedIsSaid) {
    const std::function<void()> troubles[] = {
        [&] { refuseLogins(-2); },
        [&] { refuseLogins(-3); },
        [&] { refuseLogins(-200); },
        [&] { refuseLogins(-401); },
        [&] { webHost.misbehave(WebHost::DICTIONARIES, {.status = 404}); },
        [&] { webHost.misbehave(WebHost::DICTIONARIES, {.cutAfter = 5000}); },
        [&] { webHost.misbehave(WebHost::DICTIONARIES, {.isDamaged = true}); },
    };
    for (const auto& begin : troubles) {
        begin();
        start();
        EXPECT_TRUE(runToText("The islands can't be reached right now")) << shownText();
        server->behave();
        webHost.behave();
        stop();
        start();
        EXPECT_TRUE(runToHome()) << shownText();
        stop();
    }
}

/// Nor does a line that breaks meanwhile.
TEST_F(TroubledStartTest, picturesThatDoNotComeKeepNobodyWaiting) {
    using game::navigation::ScreenNames;
    start();
    ASSERT_TRUE(runToHome());
    pause();
    webHost.close();
    for (const char* screen : {ScreenNames::RATING, ScreenNames::SHOP}) {
        game::navigation::ScreenManager::getInstance().openScreenByName(screen);
        run(1);
        EXPECT_FALSE(isTouchable()) << screen;
        if (screen == ScreenNames::SHOP)
            gameHost->cutLines();
        EXPECT_TRUE(runUntil([this] { return isTouchable(); }, 40)) << screen;
    }
}

TEST_F(TroubledStartTest, whatAnEndedProgramWasLoadingIsFetchedAnew) {
    constexpr const char* ANIMATIONS = "/static/assets/animations/avatar.";
    webHost.misbehave(ANIMATIONS, {.delayMilliseconds = 600'000});
    for (size_t asked = 0; const char* program : {"first", "second"}) {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        game::navigation::ScreenManager::getInstance().openScreenByName("user");
        EXPECT_TRUE(runUntil([&] { return webHost.requests(ANIMATIONS).size() > asked; })) << program;
        asked = webHost.requests(ANIMATIONS).size();
        stop();
    }
}

TEST_F(TroubledStartTest, anAnswerThatCannotBeReadIsToldOnce) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    run(4);
    const auto reports = [&] { return webHost.requests(WebHost::SUPPORT).size(); };
    const size_t before = reports();
    server->misbehave<proto::daily::getDailyQuestsAndTimer>({.times = 1, .isRepeatingFields = true});
    game::managers::DailyQuestsManager::getInstance().updateQuests();
    EXPECT_TRUE(runUntil([&] { return reports() > before; }));
    pause();
    EXPECT_EQ(reports(), before + 1);
    press(platform::Key::BACK);
    pause();
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects()) << shownText();
}

TEST_F(TroubledStartTest, theNextProgramDoesNotOpenScreensInAnEndedOne) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    stop();
    start();
    EXPECT_FALSE(game::navigation::ScreenManager::getInstance().openScreenByName("combat")) << "there is no stage yet";
    EXPECT_TRUE(runToHome()) << shownText();
}

TEST_F(TroubledStartTest, picturesThatDidNotComeOrCameDamagedAreFetchedWhenTheyCan) {
    const auto isBlack = [&] {
        const auto picture = display->takePicture();
        const uint8_t* middle = picture.at(picture.width / 2, picture.height / 2);
        return middle[0] + middle[1] + middle[2] == 0;
    };
    for (const auto& trouble : {sandbox::web::Trouble{.status = 500}, sandbox::web::Trouble{.isDamaged = true}}) {
        std::filesystem::remove_all(folder + "/storage");
        webHost.misbehave("/static/assets/common/", trouble);
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause();
        EXPECT_TRUE(isBlack());
        webHost.behave();
        EXPECT_TRUE(runUntil([&] { return !isBlack(); }));
        stop();
    }
}

TEST_F(TroubledStartTest, aLineThatBrokeComesBackWithoutTheFilesHost) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    pause();
    webHost.misbehave(WebHost::STATIC, {.status = 503});
    gameHost->cutLines();
    ASSERT_TRUE(runUntil([this] { return !isTouchable(); }));
    EXPECT_TRUE(runUntil([this] { return isTouchable(); }, 20)) << shownText();
}

TEST_F(TroubledStartTest, theNextSessionBeginsWithoutTheFilesHost) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    pause();
    for (const auto path : {WebHost::STATIC, WebHost::DICTIONARIES})
        webHost.misbehave(path, {.status = 503});
    Core::reinit();
    ASSERT_TRUE(runUntil([this] { return !isTouchable(); }));
    EXPECT_TRUE(runToHome(40)) << shownText();
}
