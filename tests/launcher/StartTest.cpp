#include "launcher/ApplicationUtils.h"
#include "platform/Application.h"
#include "platform/device/Device.h"
#include "tests/launcher/LauncherTest.h"

using namespace testing;

namespace launcher {

using sandbox::web::WebHost;

TEST(ApplicationUtils, letsNewEnoughVersionsIn) {
    struct {
        const char* current;
        const char* minimal;
        bool isActual;
    } const cases[] = {
        {"1.2.3", "1.2.3", true},
        {"1.10.0", "1.9.9", true},
        {"1.2", "1.2.1", false},
        {"1.2", "1.2.0", true},
        {"2.0.0", "1.99.99", true},
        {"1.3.0", "2.0.0", false},
        {"0.1", "*.*.*", true},
        {"0.1", "", true},
    };
    for (const auto& [current, minimal, isActual] : cases)
        EXPECT_EQ(ApplicationUtils::isCurrentVersionActual(current, minimal), isActual) << current << " " << minimal;
}

class StartTest : public LauncherTest {};

TEST_F(StartTest, handsOverAndTakesItsScreenAway) {
    ASSERT_TRUE(startToGame());
    EXPECT_TRUE(application->dataProvider());
    EXPECT_THAT(shownText(), StartsWith("Starting"));
    application->showError("Maintenance", false);
    EXPECT_EQ(shownText(), "Maintenance");

    application->clearDisplayList();
    EXPECT_EQ(shownText(), "");
    application->showError("Nobody sees it", true);
    application->clearDisplayList();
    EXPECT_EQ(gameStarts, 1);
}

TEST_F(StartTest, tellsWhenTheGameCanNotBeMade) {
    canMakeGame = false;
    EXPECT_FALSE(startToGame());
    EXPECT_EQ(shownText(), "FATAL ERROR");
    takePicture("fatal");
}

TEST_F(StartTest, asksForNothingBeforeThePlayerAgrees) {
    const auto publisher = platform::create<platform::LocalPublisherService>();
    platform::PublisherService::install(publisher);
    publisher->mood = platform::StandIn::Mood::REFUSING;
    start();
    loop.advance(5000);
    bool isRunning = false;
    loop.post([&] {
        isRunning = true;
        loop.stop();
    });
    loop.run();
    EXPECT_FALSE(isRunning) << "the program ends";
    EXPECT_TRUE(host.requests().empty());
    EXPECT_THAT(publisher->calls, ElementsAre("consent 1"));
}

TEST_F(StartTest, refusesAnOutdatedClient) {
    host.setSettings({.clientVersion = "1.3.0"});
    EXPECT_FALSE(startToGame());
    EXPECT_EQ(shownText(), "Outdated");
    EXPECT_THAT(fetched(), IsEmpty());
    takePicture("outdated");
    kill();

    host.setSettings({});
    host.misbehave(
        WebHost::CONFIGURATION, {.instead = "<config><application><version>9.0.0</version></application></config>"});
    EXPECT_FALSE(startToGame());
    EXPECT_EQ(shownText(), "Outdated") << "a document that says nothing else";
}

TEST_F(StartTest, waitsForTheInternetAndGoesOnByItself) {
    host.close();
    start();
    loop.advance(1000);
    EXPECT_EQ(shownText(), "No internet");
    takePicture("no_internet");
    loop.advance(60'000);
    EXPECT_EQ(shownText(), "No internet");
    host.open();
    loop.advance(5000);
    EXPECT_TRUE(isGameMade());
}

TEST_F(StartTest, tellsABrokenBuildFromAMissingInternet) {
    for (const int status : {404, 410}) {
        host.misbehave(WebHost::CONFIGURATION, {.status = status});
        host.forgetRequests();
        start();
        loop.advance(50'000);
        EXPECT_EQ(shownText(), "Broken");
        EXPECT_EQ(host.requests(WebHost::CONFIGURATION).size(), 6u)
            << "five tries, and one after the public site answered";
        EXPECT_EQ(host.requests(WebHost::PUBLIC_SITE).size(), 1u);
        takePicture("broken");
        host.behave();
        loop.advance(60'000);
        EXPECT_TRUE(isGameMade()) << "its configuration came later";
        kill();
    }
}

TEST_F(StartTest, waitsForAHostThatSaysNothingOfThisBuild) {
    const sandbox::web::Trouble troubles[] = {{.status = 503}, {.status = 429}, {.isSilent = true},
        {.instead = "Back soon"}, {.instead = "<html><body>Log in here</body></html>"}};
    for (const auto& trouble : troubles) {
        host.misbehave(WebHost::CONFIGURATION, trouble);
        start();
        loop.advance(98'000);
        EXPECT_EQ(shownText(), "No host");
        takePicture("no_host");
        host.behave();
        loop.advance(5000);
        EXPECT_TRUE(isGameMade());
        kill();
    }
}

TEST_F(StartTest, isPatientWithASlowHost) {
    host.misbehave(WebHost::CONFIGURATION, {.times = 3, .delayMilliseconds = 5100});
    start();
    loop.advance(6400);
    EXPECT_EQ(host.requests(WebHost::CONFIGURATION).size(), 3u) << "after 500, 1000 and 5000 ms without a byte";
    loop.advance(2000);
    EXPECT_TRUE(isGameMade());
}

TEST_F(StartTest, tellsHowLongTheServersStayClosed) {
    ASSERT_TRUE(startToGame());
    const std::pair<int, const char*> cases[] = {{-1, "Closed"}, {0, "Closed\nOpen in 1 hour"},
        {3599, "Closed\nOpen in 1 hour"}, {3600, "Closed\nOpen in 2 hours"}, {4 * 3600 + 5, "Closed\nOpen in 5 hours"}};
    for (const auto& [seconds, text] : cases) {
        host.setSettings({.secondsToStartup = seconds});
        application->showError("Closed", true);
        loop.advance(100);
        EXPECT_EQ(shownText(), text);
    }
    takePicture("maintenance");
    host.misbehave(WebHost::MAINTENANCE, {.isSilent = true});
    application->showError("Closed", true);
    EXPECT_EQ(shownText(), "Closed") << "the line of an earlier error is gone";
}

} // namespace launcher
