#include "corelib/console/Console.h"
#include "display/Image.h"
#include "tests/toolkit/DeviceTest.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/debug/LayoutDebugger.h"
#include "toolkit/debug/OverdrawTester.h"
#include "toolkit/debug/TouchDebugger.h"

using namespace toolkit;
using corelib::Console;
using corelib::Logger;

namespace {

class DebugTest : public tests::DeviceTest, public corelib::ILoggerOutput {
protected:
    std::shared_ptr<SimpleGroup> group;
    std::string log;

    void SetUp() override {
        Logger::init();
        LayoutDebugger::init();
        TouchDebugger::init();
        OverdrawTester::init();
        Logger::registerOutput(this);
        group = platform::create<SimpleGroup>();
        group->setSize(100, 100);
        display->stage().addChild(group);
        run(0.1);
    }
    void TearDown() override {
        for (const char* what : {"layout log", "layout overlay", "touch", "overdraw"})
            Console::executeCommand("debug " + std::string(what) + " off");
        Logger::unregisterOutput(this);
        DeviceTest::TearDown();
    }
    void addMessage(const corelib::LoggerMessage& message) override { log += message.tag + ": " + message.body + "\n"; }

    /// In the corner of the stage.
    std::array<int, 3> color() {
        const auto picture = display->takePicture();
        return {picture.pixels[0], picture.pixels[1], picture.pixels[2]};
    }
    bool isFlashing() { return color() == std::array{255, 0, 255}; }
};

} // namespace

TEST_F(DebugTest, groupsFlashUpWhenTheyLayThemselvesOut) {
    Console::executeCommand("debug layout overlay on");
    Console::executeCommand("debug layout log on");
    EXPECT_FALSE(isFlashing());
    log.clear();
    group->setWidth(120);
    run(0.1);
    EXPECT_TRUE(isFlashing());
    run(0.1);
    EXPECT_FALSE(isFlashing());
    EXPECT_EQ(log, "SimpleGroup: Updating group size...\n");

    group->setHAlign(HorizontalAlign::RIGHT);
    run(0.05);
    EXPECT_TRUE(isFlashing());
    Console::executeCommand("debug layout overlay yes"); // Not a word for "on".
    run(0.05);
    EXPECT_FALSE(isFlashing());
}

TEST_F(DebugTest, touchesAreTold) {
    if (!Logger::isDebugger())
        GTEST_SKIP() << "a released program tells nobody";
    log.clear();
    tap(10, 10);
    EXPECT_EQ(log, "");
    Console::executeCommand("debug touch on");
    log.clear();
    press(10, 10);
    EXPECT_EQ(log, "TouchDebugger$: target:Stage, parent:null, touches:began at 10 10\n");
}

TEST_F(DebugTest, whatIsPaintedTwiceIsDarker) {
    display->stage().setColor(0x123456);
    for (int i = 0; i < 2; ++i)
        group->add<display::Quad>(100, 100, 0x00FF00)->setAlpha(0.9);
    run(0.1);
    const auto before = color();
    Console::executeCommand("debug overdraw on");
    Console::executeCommand("debug overdraw on");
    run(0.1);
    EXPECT_EQ(color(), (std::array{206, 206, 206}));
    press(platform::Key::CONTROL);
    EXPECT_EQ(color(), before);
    platform::KeyEvent released(platform::KeyEvent::UP, platform::Key::CONTROL);
    window->dispatchEvent(released);
    run(0.1);
    EXPECT_EQ(color(), (std::array{206, 206, 206}));
    Console::executeCommand("debug overdraw off");
    run(0.1);
    EXPECT_EQ(color(), before);
}
