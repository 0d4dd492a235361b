#include "corelib/GameCookie.h"
#include "corelib/LaunchParams.h"
#include "corelib/LogKeeper.h"
#include "corelib/StageProvider.h"
#include "corelib/URLUtil.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/LocalStore.h"
#include "platform/Loop.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

using namespace corelib;
using testing::HasSubstr;

namespace {

class SessionTest : public testing::Test {
protected:
    SessionTest() {
        std::filesystem::remove_all(folder);
        platform::Files::setRoots(folder, folder);
        platform::LocalStore::getInstance().reload();
    }
    ~SessionTest() override { std::filesystem::remove_all(folder); }

    std::string folder = testing::TempDir() + "session_test" + std::to_string(getpid());
    platform::Loop loop;
};

} // namespace

TEST_F(SessionTest, cookiesNeverConvertAndOutliveTheProgram) {
    Set seen;
    seen.add(3);
    seen.add("7");
    GameCookie::setSet("seen", seen, GameCookie::SCOPE_BILLING);
    GameCookie::setValue("status", 5, GameCookie::SCOPE_BILLING, GameCookie::Flush::NOW);
    GameCookie::setValue("lost", true, "other");
    EXPECT_TRUE(GameCookie::getBoolean("lost", "other"));

    platform::LocalStore::getInstance().reload();
    EXPECT_EQ(GameCookie::getString("status", GameCookie::SCOPE_BILLING, "unknown"), "unknown");
    EXPECT_EQ(GameCookie::getNumber("status", GameCookie::SCOPE_BILLING), 5);
    EXPECT_TRUE(GameCookie::getSet("seen", GameCookie::SCOPE_BILLING).has(7));
    EXPECT_TRUE(GameCookie::getSet("status", GameCookie::SCOPE_BILLING).isEmpty());
    EXPECT_FALSE(GameCookie::getBoolean("lost", "other"));
}

TEST_F(SessionTest, theLogKnowsTheRunBefore) {
    auto& keeper = LogKeeper::getInstance();
    keeper.init();
    EXPECT_EQ(keeper.prevSessionId(), "");
    const std::string first = keeper.currentSessionId();
    EXPECT_EQ(first.size(), 32u);
    platform::LocalStore::getInstance().reload();
    keeper.init();
    EXPECT_EQ(keeper.prevSessionId(), first);

    Logger::init();
    LaunchParams::setLaunchParams({{"game_version", "1.2"}, {"app_params", R"({"locale":"ru"})"}, {"login", "me"}});
    LaunchParams::setLaunchParams({{"game_version", ""}, {"app_params", "{"}});
    Logger::logError("Shop", "no price\nat buy()");
    Logger::logDebug("Shop", "hidden");
    const std::string log = keeper.currentSessionLog();
    EXPECT_THAT(log, HasSubstr("Client version: ???\n"));
    EXPECT_THAT(log, HasSubstr("    previous: " + first + "\n"));
    EXPECT_THAT(log, HasSubstr("Query params:\n    --- empty ---\nApp params:\n    locale: ru\nHardware:\n    "));
    EXPECT_THAT(log, HasSubstr(" [ERROR] [Shop] no price\nat buy()\n"));
    EXPECT_THAT(log, testing::Not(HasSubstr("hidden")));
    Logger::unregisterOutput(&keeper);
}

TEST_F(SessionTest, theLogKeepsItsLatestLines) {
    auto& keeper = LogKeeper::getInstance();
    keeper.init();
    constexpr int LINES = 55'000;
    const std::string text(250, '.');
    for (int i = 1; i <= LINES; ++i)
        Logger::logInfo("Shop", i, text);
    EXPECT_LE(Logger::messages().size(), 50'000u);
    EXPECT_EQ(Logger::messages().back()->body, std::to_string(LINES) + ", " + text);
    const std::string log = keeper.currentSessionLog();
    EXPECT_LT(log.size(), 9'000'000u);
    EXPECT_TRUE(log.ends_with(" [Shop] " + std::to_string(LINES) + ", " + text + "\n"));
    const size_t firstLine = log.rfind("=\n") + 2;
    EXPECT_EQ(log.find(" [Shop] ", firstLine), firstLine + std::string("00:00:00.000").size()) << "whole lines only";
    Logger::unregisterOutput(&keeper);
}

TEST_F(SessionTest, everybodyHearsOnceOfTheBackground) {
    struct Player : platform::Object {
        std::string heard;
        void pause() { heard += StageProvider::isActive() ? "?" : "-"; }
        void resume() { heard += StageProvider::isActive() ? "+" : "?"; }
    };
    const auto player = platform::create<Player>();
    const auto other = platform::create<Player>();
    StageProvider::init(nullptr);
    for (int i = 0; i < 2; ++i) {
        StageProvider::addCallbackForDeactivate({player.get(), &Player::pause});
        StageProvider::addCallbackForActivate({player.get(), &Player::resume});
        StageProvider::addCallbackForActivate({other.get(), &Player::resume});
    }
    StageProvider::removeCallbackForActivate({other.get(), &Player::resume});
    platform::Application::getInstance().setActive(false);
    platform::Application::getInstance().setActive(true);
    StageProvider::reactivate();
    EXPECT_EQ(player->heard, "-+-+");
    EXPECT_EQ(other->heard, "");
}

TEST(URLUtil, writesAndReadsQueries) {
    EXPECT_EQ(URLUtil::addQueryVersion("a/b.png", "3"), "a/b.png?v=3");
    EXPECT_EQ(URLUtil::addVariables("a?x=1", {{"b", 2}, {"c", "d e"}}), "a?x=1&b=2&c=d e");
    EXPECT_EQ(URLUtil::getParams("a?x=1=2&y&z="), (Properties{{"x", "1"}, {"y", nullptr}, {"z", ""}}));
    EXPECT_TRUE(URLUtil::getParams("a").isEmpty());
}
