#include "display/Display.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "platform/Application.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "proto/system.pb.h"
#include "tests/game/main/ClientTest.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <filesystem>
#include <random>

using game::core::Core;
using game::dictionary::DictionariesManager;
using game::managers::UserManager;
using sandbox::web::WebHost;
using toolkit::PopupOrganizer;

namespace {

/// A player on whom everything falls at once, the same for each seed.
class BadLuckTest : public tests::ClientTest, public testing::WithParamInterface<unsigned> {
protected:
    void sufferSomething();
    void spoilAnAnswer();
    void everythingIsWellAgain();
    /// Some messages ask for it: then nothing else is expected to help.
    void startAgainIfAsked();

    int below(int end) { return int(_random() % unsigned(end)); }

    std::string _faults; ///< What happened, for whoever looks for the reason.

private:
    std::mt19937 _random{GetParam()};
};

void BadLuckTest::sufferSomething() {
    const int fault = below(18);
    _faults += std::to_string(fault) + " ";
    switch (fault) {
    case 0:
        gameHost ? stopServer() : startServer();
        break;
    case 1:
        if (gameHost)
            gameHost->cutLines();
        break;
    case 2:
        webHost.close();
        break;
    case 3:
        webHost.misbehave("/", {.isSilent = true});
        break;
    case 4:
    case 5:
        everythingIsWellAgain();
        break;
    case 6:
        display->loseContext();
        break;
    case 7:
        platform::Application::getInstance().setActive(!platform::Application::getInstance().isActive());
        break;
    case 8:
        if (runToHome(0))
            DictionariesManager::getInstance().chooseLocale(below(2) ? "ru" : "en");
        break;
    case 9:
        stop();
        start();
        break;
    case 10:
        if (server) {
            proto::system::ConnectionClosedEvent closed;
            closed.set_disconnect_code(below(2) ? 1 : 5); // The session begins anew.
            server->tellAll(proto::system::ModId::MODULE_ID, proto::system::EventIds::CONNECTION_CLOSED, &closed);
        }
        break;
    case 11:
        press(platform::Key::BACK);
        break;
    case 12:
    case 13:
        if (server)
            spoilAnAnswer();
        break;
    default:
        touch(below(1720), below(1080));
    }
    run(below(4) ? below(300) / 1000.0 : below(5));
}

void BadLuckTest::spoilAnAnswer() {
    using proto::main::CommandIds;
    constexpr int MAIN = proto::main::ModId::MODULE_ID, AUTH = proto::auth::ModId::MODULE_ID;
    const std::pair<int, int> commands[]{{MAIN, CommandIds::GET_DICTIONARIES}, {MAIN, CommandIds::GET_START_USER_INFO},
        {MAIN, CommandIds::GET_USER_STATE}, {AUTH, proto::auth::CommandIds::LOGIN_BY_DEVICE},
        {AUTH, proto::auth::CommandIds::REGISTER_BY_DEVICE}};
    const sandbox::game::GameServer::Trouble troubles[]{{.times = 1, .cutAfter = size_t(below(30))},
        {.times = 1, .isOversized = true}, {.times = 1, .isTwice = true},
        {.times = 1, .delayMilliseconds = below(9000)}};
    const auto [moduleId, commandId] = commands[below(5)];
    server->misbehave(moduleId, commandId, troubles[below(4)]);
}

void BadLuckTest::everythingIsWellAgain() {
    platform::Application::getInstance().setActive(true);
    webHost.behave();
    webHost.open();
    if (!gameHost)
        startServer();
    server->behave();
}

void BadLuckTest::startAgainIfAsked() {
    run(5);
    for (const char* request : {"Please start the game again", "Please try again a little later",
             "Please install the latest", "запустите игру снова", "попробуйте чуть позже"})
        if (isShown(request)) {
            stop();
            start();
            return;
        }
}

} // namespace

TEST_P(BadLuckTest, endsOnAHomeScreenThatWorks) {
    provoke();
    start();
    for (int i = 0; i < 100; ++i)
        sufferSomething();
    everythingIsWellAgain();
    startAgainIfAsked();
    ASSERT_TRUE(goHome(150)) << shownText() << "\nafter " << _faults;
    run(3);
    closeWindows();
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects()) << shownText();
    ASSERT_TRUE(isTouchable()) << "after " << _faults;

    const auto& user = UserManager::getInstance();
    const auto* player = server->findPlayer(user.userId());
    ASSERT_NE(player, nullptr);
    EXPECT_EQ(user.nick(), player->nick);
    EXPECT_EQ(user.resources().resourcesRaw(), player->balance);
    EXPECT_TRUE(isShown(player->nick)) << shownText();
    tap(765, 960); // The tournament is still locked, and a window says so.
    run(1);
    EXPECT_TRUE(PopupOrganizer::hasOpenObjects()) << shownText() << "\nafter " << _faults;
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
        {[&] { webHost.close(); }, "There is no internet connection", [&] { webHost.open(); }},
        {[&] {
             webHost.misbehave("/", {.instead = "<html>Welcome to our café! Your room number, please</html>"});
             webHost.misbehave(WebHost::PUBLIC_SITE, {.status = 502}); // It can't pretend to be a secure site.
         },
            "There is no internet connection", [&] { webHost.behave(); }},
        {[&] { stopServer(); }, "Connecting to the islands", [&] { startServer(); }},
        {[&] { refuseLogins(-4); }, "The islands have changed", [&] { server->behave(); }},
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

TEST_F(TroubledStartTest, whatAnEndedProgramWasLoadingIsFetchedAnew) {
    const auto openAvatar = [&] {
        start();
        EXPECT_TRUE(runToHome()) << shownText();
        return game::navigation::ScreenManager::getInstance().openScreenByName("user") &&
               runUntil(
                   [&] {
                       return game::navigation::ScreenManager::getInstance().currentScreenName() == "user" &&
                              isTouchable();
                   },
                   30);
    };
    constexpr int SORROW =
        6; // What earlier tests of this process have shown may still be in memory: never this one.
    EXPECT_TRUE(openAvatar());
    for (auto& [id, player] : server->players())
        player.cultId = SORROW;
    stop();
    webHost.misbehave("/static/assets/animations/avatar.", {.delayMilliseconds = 60'000});
    EXPECT_FALSE(openAvatar());
    stop();
    webHost.behave();
    EXPECT_TRUE(openAvatar());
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
        run(1);
        EXPECT_TRUE(isBlack());
        webHost.behave();
        EXPECT_TRUE(runUntil([&] { return !isBlack(); }));
        stop();
    }
}
