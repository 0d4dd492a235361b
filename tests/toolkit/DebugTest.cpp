#include "corelib/console/Console.h"
#include "tests/toolkit/DeviceTest.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/debug/LayoutDebugger.h"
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
        Logger::registerOutput(this);
        group = platform::create<SimpleGroup>();
        group->setSize(100, 100);
        display->stage().addChild(group);
        run(0.1);
    }
    void TearDown() override {
        for (const char* what : {"layout log", "layout overlay", "touch"})
            Console::executeCommand("debug " + std::string(what) + " off");
        Logger::unregisterOutput(this);
        DeviceTest::TearDown();
    }
    void addMessage(const corelib::LoggerMessage& message) override { log += message.tag + ": " + message.body + "\n"; }

    bool isFlashing() {
        const auto picture = display->takePicture();
        return picture.pixels[0] == 255 && picture.pixels[1] == 0 && picture.pixels[2] == 255;
    }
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
    log.clear();
    tap(10, 10);
    EXPECT_EQ(log, "");
    Console::executeCommand("debug touch on");
    log.clear();
    press(10, 10);
    EXPECT_EQ(log, "TouchDebugger$: target:Stage, parent:null, touches:began at 10 10\n");
}
