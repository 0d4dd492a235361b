#include "display/FrameClock.h"

#include "display/Tween.h"
#include "platform/Error.h"
#include "platform/Guard.h"

#include <gtest/gtest.h>

using namespace display;
using platform::create;

namespace {

class Bar : public platform::Object {
public:
    double value() const { return _value; }
    void setValue(double value) { _value = value; }
    int count() const { return _count; }
    void setCount(int count) { _count = count; }
    void step(double) { setValue(value() + 1); }

private:
    double _value = 0;
    int _count = 0;
};

class FrameClockTest : public testing::Test {
protected:
    auto note(std::string word) {
        return [this, word] { heard += word; };
    }
    void turn(int steps, double seconds) {
        for (int i = 0; i < steps; ++i)
            clock.advance(seconds);
    }

    FrameClock clock;
    std::shared_ptr<Bar> bar = create<Bar>();
    std::string heard;
};

} // namespace

TEST_F(FrameClockTest, runsCallsAtTheirStepInTheOrderOfAsking) {
    clock.delayCall(note("c"), 0.2);
    clock.delayCall([this] { heard += "a", clock.delayCall(note("d")); });
    clock.delayCall(note("b"), -1);
    clock.advance(0);
    EXPECT_EQ(heard, "ab");
    clock.advance(0.2);
    EXPECT_EQ(heard, "abcd");
    clock.advance(9);
    EXPECT_EQ(heard, "abcd");
}

TEST_F(FrameClockTest, repeatsAfterEachPeriodUntilStopped) {
    auto ticks = clock.repeatCall(note("t"), 1);
    turn(59, 1.0 / 60);
    EXPECT_EQ(heard, "");
    turn(1, 1.0 / 60);
    EXPECT_EQ(heard, "t");
    clock.advance(2.5);
    EXPECT_EQ(heard, "ttt") << "a long step makes up for what it missed";
    EXPECT_TRUE(ticks.isRunning());
    ticks.stop();
    clock.advance(5);
    EXPECT_EQ(heard, "ttt");
    EXPECT_FALSE(ticks.isRunning());
}

TEST_F(FrameClockTest, letsMembersComeAndGoDuringAStep) {
    Scheduled later;
    clock.delayCall([&] { later.stop(), heard += "a"; }, 1);
    later = clock.delayCall(note("never"), 1);
    clock.addFrameHandler({bar.get(), &Bar::step});
    clock.addFrameHandler({bar.get(), &Bar::step});
    clock.delayCall([&] { clock.removeFrameHandler({bar.get(), &Bar::step}); }, 1);
    std::string reported;
    platform::Guard::setReporter([&](const platform::EscapedError& error) { reported = error.message; });
    clock.delayCall([] { throw platform::Error("broken"); }, 1);
    clock.delayCall([&] { clock.purge(), clock.delayCall(note("b")); }, 1);
    clock.delayCall(note("purged"), 1);
    turn(3, 1);
    platform::Guard::setReporter(nullptr);
    EXPECT_EQ(heard, "ab");
    EXPECT_EQ(reported, "broken");
    EXPECT_EQ(bar->value(), 1) << "held once, and gone after the first step";
}

TEST_F(FrameClockTest, whatEndsWithACallMayStillTalkToTheClock) {
    struct LastWish {
        FrameClock& clock;
        const platform::Object* target;
        ~LastWish() {
            clock.removeTweens(target), clock.delayCall([] {});
        }
    };
    clock.delayCall([wish = std::make_shared<LastWish>(clock, bar.get())] {});
    clock.tween(bar, 1).animate(&Bar::value, &Bar::setValue, 10);
    clock.advance(0.5);
    EXPECT_EQ(bar->value(), 5);
    clock.advance(0.25);
    EXPECT_EQ(bar->value(), 5);
}

TEST_F(FrameClockTest, tweensFromTheValueFoundWhenTheDelayIsOver) {
    clock.tween(bar, 1).delay(1).animate(&Bar::value, &Bar::setValue, 0).onStart(note("back")).onComplete(note("!"));
    clock.tween(bar, 1).animate(&Bar::value, &Bar::setValue, 10).onComplete(note("there "));
    const double expected[] = {5, 10, 5, 0, 0};
    for (const double value : expected) {
        clock.advance(0.5);
        EXPECT_DOUBLE_EQ(bar->value(), value);
    }
    EXPECT_EQ(heard, "there back!");
}

TEST_F(FrameClockTest, tweensWholeNumbersAndCurvesThatEndElsewhere) {
    clock.tween(bar, 1).animate(&Bar::count, &Bar::setCount, -5);
    clock.tween(bar, 1, TransitionFunctions::sine).animate(&Bar::value, &Bar::setValue, 10);
    clock.advance(0.75);
    EXPECT_EQ(bar->count(), -3) << "-3.75 without its fraction";
    clock.advance(1);
    EXPECT_EQ(bar->count(), -5);
    EXPECT_NEAR(bar->value(), 5, 1e-9);
}

TEST_F(FrameClockTest, repeatsTweensForwardAndBackward) {
    clock.tween(bar, 1)
        .repeat(3, 0.5)
        .reverse()
        .animate(&Bar::value, &Bar::setValue, 4)
        .onRepeat(note("r"))
        .onComplete(note("e"));
    // Up, half a second of rest, down, rest, up.
    const double expected[] = {2, 4, 4, 2, 0, 0, 2, 4, 4};
    for (const double value : expected) {
        clock.advance(0.5);
        EXPECT_DOUBLE_EQ(bar->value(), value) << clock.time();
    }
    EXPECT_EQ(heard, "rre");

    bar->setValue(0);
    clock.tween(bar, 1).repeat(0).animate(&Bar::value, &Bar::setValue, 4);
    clock.advance(1000.25);
    EXPECT_DOUBLE_EQ(bar->value(), 1);
}

TEST_F(FrameClockTest, removedTweensAndThoseOfDisposedTargetsEndSilently) {
    const auto other = create<Bar>();
    clock.tween(other, 1).animate(&Bar::value, &Bar::setValue, 1).onComplete([&] { clock.removeTweens(bar.get()); });
    clock.tween(bar, 2).animate(&Bar::value, &Bar::setValue, 8).onComplete(note("running"));
    clock.tween(bar, 1).delay(1).animate(&Bar::value, &Bar::setValue, 9).onComplete(note("waiting"));
    clock.delayCall({bar.get(), note("call")}, 1.5);
    turn(2, 0.5);
    EXPECT_EQ(bar->value(), 2) << "one tween stopped the others from its end";
    turn(4, 0.5);
    EXPECT_EQ(bar->value(), 2);
    EXPECT_EQ(heard, "call");

    clock.tween(bar, 1).animate(&Bar::value, &Bar::setValue, 9).onComplete(note("disposed"));
    clock.repeatCall({bar.get(), note("owner gone")}, 0.1);
    bar->dispose();
    clock.advance(1);
    EXPECT_EQ(bar->value(), 2);
    EXPECT_EQ(heard, "call");
}
