#include "corelib/StageProvider.h"
#include "tests/toolkit/DeviceTest.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/stage/FullScreenController.h"
#include "toolkit/utils/FocusOrganizer.h"
#include "toolkit/utils/GpuContextUtils.h"
#include "toolkit/utils/TimeController.h"

using namespace toolkit;
using platform::create;

namespace {

class StageTest : public tests::DeviceTest {
protected:
    std::string log;
    std::string takeLog() { return std::exchange(log, ""); }
};

} // namespace

TEST_F(StageTest, isNowhereSmallerThanTheDesign) {
    const struct {
        int deviceWidth, deviceHeight;
        int width, height;
    } devices[] = {
        {1280, 720, 1920, 1080}, {2340, 1080, 2340, 1080}, {1600, 1000, 1728, 1080}, {1024, 768, 1720, 1290},
        {1366, 768, 1920, 1080}, {1720, 1070, 1736, 1079}, // Cut, not rounded.
    };
    for (const auto& device : devices) {
        window->resize(device.deviceWidth, device.deviceHeight);
        run(0.1);
        EXPECT_EQ(StageSizeProcessor::width(), device.width) << device.deviceWidth;
        EXPECT_EQ(StageSizeProcessor::height(), device.height) << device.deviceWidth;
        EXPECT_EQ(display->stage().height(), device.height);
        EXPECT_EQ(display->viewPort().height, device.deviceHeight);
    }
}

TEST_F(StageTest, aSizeThatComesWhileTheGpuIsGoneCountsWithTheNextContext) {
    class Listener : public IStageResizeListener {
    public:
        int calls = 0;
        void handleStageResize(int, int) override { ++calls; }
    } listener;
    StageSizeProcessor::registerListener(&listener);
    const auto layer = create<SmartDisplayObjectContainer>();
    display->stage().addChild(layer);
    PopupOrganizer::init(layer);
    const auto popup = create<PopupContainer>();
    popup->setSize(400, 300);
    popup->open();

    display->loseContext();
    window->resize(960, 540);
    EXPECT_EQ(StageSizeProcessor::width(), 1720);
    run(0.1);
    EXPECT_EQ(StageSizeProcessor::width(), 1920);
    EXPECT_EQ(popup->x(), 760);
    EXPECT_EQ(listener.calls, 1);
    StageSizeProcessor::unregisterListener(&listener);
    popup->close();
}

TEST_F(StageTest, workForTheGpuWaitsUntilThereIsOne) {
    class Work : public platform::Object {
    public:
        std::string* log;
        char name;
        void begin() {
            if (!GpuContextUtils::contextIsLost({this, &Work::begin}))
                *log += name;
        }
    };
    std::vector<std::shared_ptr<Work>> works;
    for (const char name : {'a', 'b', 'c'}) {
        works.push_back(create<Work>());
        works.back()->log = &log;
        works.back()->name = name;
    }
    works[0]->begin();
    EXPECT_EQ(takeLog(), "a");

    display->loseContext();
    for (const auto& work : works)
        work->begin();
    EXPECT_EQ(takeLog(), "");
    works[1]->dispose();
    run(0.1);
    EXPECT_EQ(takeLog(), "ac");

    // Lost again by one who waited: the others wait anew, and nobody is forgotten.
    display->loseContext();
    GpuContextUtils::contextIsLost({[this] { display->loseContext(); }});
    works[0]->begin();
    works[2]->begin();
    run(0.1);
    EXPECT_EQ(takeLog(), "ac");
}

TEST_F(StageTest, secondsTickWhileSomebodyListens) {
    class Clock : public platform::Object {
    public:
        int ticks = 0;
        void tick() { ++ticks; }
        void tickOnce() {
            ++ticks;
            TimeController::removeSecondsHandler({this, &Clock::tickOnce});
            TimeController::addSecondsHandler({this, &Clock::tick});
        }
    };
    const auto clocks = {create<Clock>(), create<Clock>()};
    const auto& [first, second] = std::pair(*clocks.begin(), *(clocks.begin() + 1));
    run(0.5);
    TimeController::addSecondsHandler({first.get(), &Clock::tick});
    TimeController::addSecondsHandler({first.get(), &Clock::tick});
    run(0.9);
    EXPECT_EQ(first->ticks, 0) << "the first second begins with the first handler";
    TimeController::addSecondsHandler({second.get(), &Clock::tickOnce});
    run(0.2);
    EXPECT_EQ(first->ticks, 1);
    EXPECT_EQ(second->ticks, 1) << "who joins during a tick waits for the next one";
    run(1);
    EXPECT_EQ(second->ticks, 2);
    TimeController::removeSecondsHandler({first.get(), &Clock::tick});
    second->dispose();
    run(2);
    EXPECT_EQ(first->ticks, 2);
}

TEST_F(StageTest, countdownsEndOnceAndNeverAtOnce) {
    class Offer : public platform::Object {
    public:
        int ends = 0;
        int next = -1; ///< Asks again with these seconds, as a server that answers "0" makes it.
        void end() {
            ++ends;
            if (next >= 0)
                TimeController::registerCountdownCompleteHandler({this, &Offer::end}, corelib::CountdownData(next));
        }
        void wait(int seconds) {
            TimeController::registerCountdownCompleteHandler({this, &Offer::end}, corelib::CountdownData(seconds));
        }
    };
    const auto offer = create<Offer>();
    offer->wait(30);
    offer->wait(3);
    offer->wait(30); // The earliest counts.
    run(2.9);
    EXPECT_EQ(offer->ends, 0);
    run(1.2);
    EXPECT_EQ(offer->ends, 1);
    run(40);
    EXPECT_EQ(offer->ends, 1);

    offer->next = 0;
    offer->wait(0);
    EXPECT_EQ(offer->ends, 1);
    run(3.1);
    EXPECT_EQ(offer->ends, 4) << "once a second, not in a circle";
    TimeController::checkCompletedCountdown();
    EXPECT_EQ(offer->ends, 5);

    offer->next = -1;
    TimeController::replaceCountdown({offer.get(), &Offer::end}, 5);
    run(3);
    EXPECT_EQ(offer->ends, 5) << "the former one counts no more";
    run(3);
    EXPECT_EQ(offer->ends, 6);
    offer->wait(1);
    TimeController::stopAndClear();
    run(3);
    EXPECT_EQ(offer->ends, 6);
}

TEST_F(StageTest, theFullScreenComesWithTheNextPressThatEnds) {
    corelib::StageProvider::init(window);
    auto& screen = FullScreenController::getInstance();
    screen.switchToFullScreen();
    tap(10, 10);
    EXPECT_FALSE(screen.isFullScreen()) << "not allowed here";
    FullScreenController::allowChangeState = true;
    screen.switchToFullScreen();
    press(10, 10);
    EXPECT_FALSE(screen.isFullScreen());
    release(10, 10);
    EXPECT_TRUE(screen.isFullScreen());
    screen.checkKeyboard();
    EXPECT_FALSE(screen.isFullScreen());
    screen.switchToFullScreen();
    screen.switchToNormal();
    tap(10, 10);
    EXPECT_FALSE(screen.isFullScreen()) << "taken back";
    FullScreenController::allowChangeState = false;
}

TEST_F(StageTest, registersForgetWhoIsGoneWithoutSayingSo) {
    class Field : public platform::Object, public IFocusable, public IStageResizeListener {
        void handleFocusIn() override {}
        void handleFocusOut() override {}
        void handleStageResize(int, int) override {}
    };
    auto field = create<Field>();
    FocusOrganizer::registerFocusableItem(field.get());
    StageSizeProcessor::registerListener(field.get());
    field.reset(); // Never disposed.
    FocusOrganizer::clearFocus();
    window->resize(960, 540);
    run(0.1);
}
