#include "corelib/ServerTime.h"

#include "corelib/Logger.h"
#include "platform/Loop.h"

#include <gtest/gtest.h>

using namespace corelib;

TEST(ServerTime, goesOnFromTheLastAnswerInTheServersZone) {
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    ServerTime::setTimeZone(3);
    ServerTime::setTimeStampInMilliSeconds(1'000'000.5);
    clock->advance(7);
    EXPECT_EQ(ServerTime::getServerTimeInMilliSeconds(), 1'000'007.5 + 3 * 3'600'000);
    char text[16];
    EXPECT_STREQ(ServerTime::timeOfDay(text), "03:16:40.007");
    ServerTime::setTimeZone(0);
}

TEST(ServerTime, isNotTurnedByAnswersThatWereHeldUp) {
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    const struct {
        double timeStamp, mostAge, clock;
        const char* meaning;
    } answers[] = {
        {1'003'000, 7'500, 1'010'000, "it was on its way for seven seconds"},
        {1'010'300, 7'500, 1'010'300, "it is later than we believed"},
        {1'005'000, 400, 1'005'400, "the server's clock was set back"},
    };
    for (const auto& answer : answers) {
        ServerTime::setTimeStampInMilliSeconds(1'000'000);
        clock->advance(10'000);
        ServerTime::setTimeStampInMilliSeconds(answer.timeStamp, answer.mostAge);
        EXPECT_EQ(ServerTime::getServerTimeInMilliSeconds(), answer.clock) << answer.meaning;
    }
}

TEST(CountdownData, runsSinceTheServerToldIt) {
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    ServerTime::setTimeStampInMilliSeconds(1'000'000);
    const auto hear = [](double timeStamp) {
        const ServerTime::News news(timeStamp);
        return CountdownData(30);
    };
    const auto late = hear(995'900), early = hear(1'000'200); // Its clock and ours never quite agree.
    EXPECT_EQ(late.countdown(), 26);
    EXPECT_EQ(early.countdown(), 30);
    EXPECT_EQ(CountdownData(30).countdown(), 30) << "nobody has told it";
    clock->advance(900);
    EXPECT_EQ(late.countdown(), 25);
}

TEST(CountdownData, countsWholeSecondsDown) {
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    CountdownData countdown(10);
    clock->advance(999);
    EXPECT_EQ(countdown.countdown(), 10);
    clock->advance(1);
    EXPECT_EQ(countdown.countdown(), 9);
    clock->advance(40ll * 24 * 3'600'000); // Longer than 32 bits of milliseconds.
    EXPECT_EQ(countdown.countdown(), 0);
    countdown.resetTimer();
    EXPECT_EQ(countdown.countdown(), 10);
    EXPECT_EQ(CountdownData(-3).countdown(), 0);
}

TEST(Logger, tellsWhoSpeaksAndReachesEachOutputOnce) {
    struct Ear : ILoggerOutput {
        std::vector<std::string> heard;
        void addMessage(const LoggerMessage& message) override { heard.push_back(message.title() + message.body); }
    } ear;
    Logger::registerOutput(&ear);
    Logger::registerOutput(&ear);
    const auto object = platform::create<platform::Object>();
    Logger::logInfo(object.get(), "a", 1.5, "b");
    Logger::logWarning(LogSource::ofClass<ServerTime>(), true);
    Logger::logInfo(">>> Tag");
    Logger::unregisterOutput(&ear);
    Logger::logInfo("late");
    EXPECT_EQ(ear.heard, std::vector<std::string>({"[Object]a, 1.5, b", "[ServerTime$]true", "[>>> Tag]"}));
}
