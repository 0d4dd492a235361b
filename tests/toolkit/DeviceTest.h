#pragma once

#include "display/Display.h"
#include "display/FrameClock.h"
#include "toolkit/stage/StageSizeProcessor.h"

#include <gtest/gtest.h>

namespace tests {

/// A device of 860 x 540 pixels with the game's stage of 1720 x 1080 on it, a clock that the test turns and a finger
/// that it moves.
class DeviceTest : public testing::Test {
protected:
    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    std::shared_ptr<platform::Window> window = platform::create<platform::Window>("test", 860, 540);
    std::shared_ptr<display::Display> display = platform::create<display::Display>(window);

    DeviceTest() {
        toolkit::StageSizeProcessor::init(1720, 1080);
        display->start();
        run(0.1);
    }
    void TearDown() override {
        display->dispose();
        window->dispose();
        display::FrameClock::game().purge();
        display::FrameClock::application().purge();
    }

    void run(double seconds) { loop.advance(int64_t(seconds * 1000)); }

    // In the stage's pixels.
    void touch(std::string_view type, double x, double y) {
        platform::PointerEvent event(type, x / 2, y / 2);
        event.isFinger = true;
        window->dispatchEvent(event);
        run(0.05);
    }
    void press(double x, double y) { touch(platform::PointerEvent::DOWN, x, y); }
    void move(double x, double y) { touch(platform::PointerEvent::MOVE, x, y); }
    void release(double x, double y) { touch(platform::PointerEvent::UP, x, y); }
    void tap(double x, double y) { press(x, y), move(x + 4, y + 4), release(x + 4, y + 4); } // No finger rests.

    void press(int key) {
        platform::KeyEvent event(platform::KeyEvent::DOWN, key);
        window->dispatchEvent(event);
        run(0.05);
    }
};

} // namespace tests
