#include "platform/Error.h"
#include "platform/Guard.h"
#include "platform/Timer.h"
#include "platform/Workers.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <future>
#include <thread>

using namespace platform;

namespace {

class LoopTest : public testing::Test {
protected:
    std::shared_ptr<ManualClock> clock = std::make_shared<ManualClock>();
    Loop loop{clock};
    std::string heard;

    Callback<void()> hear(std::string text) {
        return [this, text] { heard += text + "@" + std::to_string(loop.now()) + " "; };
    }
};

double cpuSeconds() {
    rusage use{};
    getrusage(RUSAGE_THREAD, &use);
    return double(use.ru_utime.tv_sec + use.ru_stime.tv_sec) +
           double(use.ru_utime.tv_usec + use.ru_stime.tv_usec) / 1e6;
}

} // namespace

TEST_F(LoopTest, runsEachTimerAtItsOwnMoment) {
    Timer late(30, hear("late"));
    Timer repeating;
    repeating.startRepeating(10, hear("tick"));
    Timer stopped(15, hear("never"));
    Timer early(5, [&] {
        hear("early")();
        stopped.stop();
        early.start(0, hear("again")); // A later turn of the same moment.
    });
    loop.advance(30);
    EXPECT_EQ(heard, "early@5 again@5 tick@10 tick@20 late@30 tick@30 ");

    heard.clear();
    repeating.restart();
    late.start(10, [&] { repeating.stop(); });
    loop.advance(100);
    EXPECT_EQ(heard, "tick@40 ") << "The timer that was restarted first runs first.";
}

TEST_F(LoopTest, aDayOfSecondsIsOverInABlink) {
    int seconds = 0;
    Timer timer;
    timer.startRepeating(1000, [&] { ++seconds; });
    loop.advance(24 * 60 * 60 * 1000);
    EXPECT_EQ(seconds, 24 * 60 * 60);
}

TEST_F(LoopTest, ticksLeftOutWhileTheDeviceSleptAreNotMadeUpFor) {
    Timer timer;
    timer.startRepeating(1000, hear("tick"));
    clock->advance(3'600'000);
    loop.settle();
    EXPECT_EQ(heard, "tick@3600000 tick@3600000 ");
}

TEST_F(LoopTest, anErrorInOneCallLeavesTheOthersAlone) {
    std::string reported;
    Guard::setReporter([&](const EscapedError& error) { reported += error.message + " "; });
    Timer broken(1, [] { throw Error("timer"); });
    Timer sound(1, hear("sound"));
    loop.post([] { throw Error("posted"); });
    loop.post(hear("posted"));
    loop.advance(1);
    Guard::setReporter(nullptr);
    EXPECT_EQ(reported, "posted timer ");
    EXPECT_EQ(heard, "posted@0 sound@1 ");
}

TEST_F(LoopTest, resultsOfWorkersComeOnALaterTurnAndBeforeTheClockMoves) {
    const auto loopThread = std::this_thread::get_id();
    std::thread::id workThread;
    auto work = Workers::run<int>(
        [&] {
            workThread = std::this_thread::get_id();
            return 42;
        },
        [&](int result) { hear("result " + std::to_string(result))(); });
    auto unwanted = Workers::run<int>([] { return 1; }, [&](int) { hear("unwanted")(); });
    unwanted.reset();
    EXPECT_EQ(heard, "");
    loop.advance(1000);
    EXPECT_EQ(heard, "result 42@0 ");
    EXPECT_NE(workThread, loopThread);
}

TEST_F(LoopTest, howFastWorkersAreNeverShows) {
    std::promise<void> quickEnds;
    const auto slow = Workers::run<int>(
        [&] {
            quickEnds.get_future().wait();
            return 0;
        },
        [&](int) { hear("slow")(); });
    const auto quick = Workers::run<int>(
        [&] {
            quickEnds.set_value();
            return 0;
        },
        [&](int) {
            hear("quick")();
            loop.post(hear("and what comes of it"));
        });
    const auto last = Workers::run<int>([] { return 0; }, [&](int) { hear("last")(); });
    loop.settle();
    EXPECT_EQ(heard, "slow@0 quick@0 and what comes of it@0 last@0 ");
}

TEST_F(LoopTest, workThatFailsIsReportedAndEndsWithAnEmptyResult) {
    std::string reported;
    Guard::setReporter([&](const EscapedError& error) { reported += error.message; });
    const auto work = Workers::run<std::string>([]() -> std::string { throw Error("no memory"); },
        [&](const std::string& result) { heard += "[" + result + "]"; });
    loop.settle();
    Guard::setReporter(nullptr);
    EXPECT_EQ(reported, "no memory");
    EXPECT_EQ(heard, "[]");
}

TEST_F(LoopTest, handlersOfWorkNeverDieOnAnotherThread) {
    struct Witness {
        std::thread::id home = std::this_thread::get_id();
        int* strangers;
        explicit Witness(int* count) : strangers(count) {}
        ~Witness() { *strangers += std::this_thread::get_id() != home; }
    };
    int strangers = 0;
    for (int i = 0; i < 200; ++i) {
        auto witness = std::make_shared<Witness>(&strangers);
        auto work = Workers::run<int>([] { return 1; }, [witness = std::move(witness)](int) {});
        if (i % 3 == 0)
            work.reset();
        if (i % 3 == 1)
            loop.turn();
        else
            loop.settle();
    }
    EXPECT_EQ(strangers, 0);
}

TEST(Loop, endsAfterAllWorkForIt) {
    std::atomic<int> underWay = 0;
    std::atomic<int> written = 0;
    std::vector<Loop::Registration> held; // As by those who live until the program ends.
    constexpr int FILES = 50;
    {
        Loop loop;
        for (int i = 0; i < 2 * FILES; ++i) {
            const bool isFile = i % 2 == 0;
            const auto work = [&, isFile] {
                ++underWay;
                std::this_thread::sleep_for(std::chrono::microseconds(100));
                written += isFile;
                --underWay;
                return 0;
            };
            held.push_back(Workers::run<int>(
                work, [](int) { FAIL(); }, isFile ? Workers::Kind::LASTING : Workers::Kind::USUAL));
        }
    }
    EXPECT_EQ(underWay, 0);
    EXPECT_EQ(written, FILES);
}

TEST(Loop, sleepsWhileNothingHappensAndWakesForOtherThreads) {
    Loop loop;
    std::thread other([mailbox = loop.mailbox(), &loop] {
        std::this_thread::sleep_for(std::chrono::milliseconds(150));
        mailbox->post([&loop] { loop.stop(); });
    });
    const double before = cpuSeconds();
    loop.run();
    EXPECT_LT(cpuSeconds() - before, 0.01);
    other.join();
}

TEST(Loop, whatCameWhileTheProgramWasStoppedIsReadBeforeItsTimersRun) {
    static int line[2];
    static std::atomic<int64_t> stoppedFor;
    struct LeapingClock : Clock {
        int64_t milliseconds() const override { return SystemClock().milliseconds() + stoppedFor; }
        int64_t wallMilliseconds() const override { return SystemClock().wallMilliseconds() + stoppedFor; }
    };
    ASSERT_EQ(pipe(line), 0);
    std::signal(SIGUSR1, [](int) {
        stoppedFor = 60'000;
        [[maybe_unused]] const auto written = write(line[1], "x", 1);
    });
    Loop loop(std::make_shared<LeapingClock>());
    std::string heard;
    const auto reading = loop.watch(line[0], {.canRead = true}, [&](Loop::Ready) {
        char byte = 0;
        heard += read(line[0], &byte, 1) == 1 ? "answer " : "";
    });
    const Timer patience(30'000, [&heard] { heard += "no answer "; });
    std::thread system([program = pthread_self()] {
        usleep(10'000);
        pthread_kill(program, SIGUSR1);
    });
    EXPECT_TRUE(loop.turnUntil([&] { return !patience.isRunning(); }));
    system.join();
    EXPECT_EQ(heard, "answer no answer ");
    std::signal(SIGUSR1, SIG_DFL);
    close(line[0]);
    close(line[1]);
}

TEST(Loop, mayEndBeforeWhatItServes) {
    Timer timer;
    Loop::Registration work;
    {
        Loop outer;
        auto inner = std::make_unique<Loop>();
        timer.start(1000, [] {});
        work = Workers::run<int>([] { return 1; }, [](int) { FAIL(); });
        EXPECT_EQ(&Loop::current(), inner.get());
        inner.reset();
        EXPECT_EQ(&Loop::current(), &outer);
    }
    EXPECT_FALSE(Loop::exists());
}
