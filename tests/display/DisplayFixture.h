#pragma once

#include "display/Display.h"
#include "display/FrameClock.h"

#include <gtest/gtest.h>

namespace display {

/// A display in a window that nobody sees, on a clock that the test turns.
class DisplayFixture : public testing::Test {
protected:
    explicit DisplayFixture(int width = 200, int height = 100)
        : window(platform::create<platform::Window>("test", width, height)) {}
    ~DisplayFixture() override {
        FrameClock::game().purge();
        FrameClock::application().purge();
        display->dispose();
        window->dispose();
    }

    void frames(int count) { loop.advance(count * 1000 / 60 + 1); }

    /// RGB of what is in the window.
    uint32_t pixel(int x, int y) {
        const auto picture = display->takePicture();
        const auto* rgba = picture.at(x, y);
        return uint32_t(rgba[0] << 16 | rgba[1] << 8 | rgba[2]);
    }

    void press(double x, double y) { point(platform::PointerEvent::DOWN, x, y); }
    void drag(double x, double y) { point(platform::PointerEvent::MOVE, x, y); }
    void release(double x, double y) { point(platform::PointerEvent::UP, x, y); }
    void tap(double x, double y) {
        press(x, y);
        release(x, y);
    }
    void key(int code, bool withControl = false, bool withShift = false) {
        for (const auto type : {platform::KeyEvent::DOWN, platform::KeyEvent::UP}) {
            platform::KeyEvent event(type, code, withControl, withShift);
            window->dispatchEvent(event);
        }
    }

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    std::shared_ptr<platform::Window> window;
    std::shared_ptr<Display> display = platform::create<Display>(window);

private:
    void point(std::string_view type, double x, double y) {
        platform::PointerEvent event(type, x, y);
        event.isFinger = true;
        window->dispatchEvent(event);
        frames(1);
    }
};

} // namespace display
