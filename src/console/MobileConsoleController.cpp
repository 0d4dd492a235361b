#include "console/MobileConsoleController.h"

#include "console/ConsoleScreen.h"
#include "corelib/console/Console.h"
#include "display/Image.h"
#include "platform/Loop.h"
#include "platform/Numbers.h"

#include <algorithm>
#include <deque>

namespace console {

using corelib::Console;
using display::Display;
using platform::PointerEvent;

namespace {

enum class Side { LEFT, RIGHT };

/// Grey, at the top of the screen: opens and closes the console for the rest of the process.
class ConsoleButton : public display::Container {
protected:
    void initInstance() override {
        add<display::Quad>(WIDTH, HEIGHT, 0xBBBBBB);
        addEventListener(display::TouchEvent::TOUCH, {this, &ConsoleButton::handleTouch});
    }

    void prerender() override {
        const auto area = ConsoleScreen::area();
        setScale(area.scale);
        setX(platform::toInt((area.width - WIDTH) / 2) * area.scale);
    }

private:
    static constexpr double WIDTH = 80;
    static constexpr double HEIGHT = 60;

    void handleTouch(display::TouchEvent& event) {
        const auto* touch = event.touchOn(*this);
        if (!touch || touch->phase != display::TouchPhase::ENDED)
            return;
        Console::switchView();
        parent()->setChildIndex(*this, parent()->childCount() - 1); // The console has come to lie above it.
    }
};

/// Follows the taps until they open the console, then ends.
class UnlockGesture : public platform::Object {
protected:
    explicit UnlockGesture(Display& display) : _display(display) {}

    void initInstance() override {
        _display.window().addEventListener(PointerEvent::UP, {this, &UnlockGesture::handleTap});
    }

private:
    static constexpr int CLICK_AREA_IN_PERCENTS = 20;
    static constexpr int TIME_FROM_LAST_CLICK = 1500;

    void handleTap(PointerEvent& event) {
        const double width = _display.window().width();
        const double strip = platform::toInt(width / 100 * CLICK_AREA_IN_PERCENTS);
        if (event.x < strip)
            addTap(Side::LEFT);
        else if (event.x > width - strip)
            addTap(Side::RIGHT);
    }

    void addTap(Side side) {
        using enum Side;
        static const std::deque<Side> CODE = {LEFT, LEFT, RIGHT, LEFT, LEFT, RIGHT, LEFT, LEFT, RIGHT};

        const int64_t now = platform::Loop::current().now();
        if (now - _lastTap > TIME_FROM_LAST_CLICK)
            _taps.clear();
        _lastTap = now;
        _taps.push_back(side);
        if (_taps.size() > CODE.size())
            _taps.pop_front();
        if (_taps == CODE)
            unlock();
    }

    void unlock() {
        Console::setView(platform::create<ConsoleScreen>());
        _display.overlay().add<ConsoleButton>();
        dispose();
    }

    Display& _display;
    std::deque<Side> _taps;
    int64_t _lastTap = 0;
};

} // namespace

void MobileConsoleController::init() {
    static std::shared_ptr<UnlockGesture> gesture;
    gesture = platform::create<UnlockGesture>(*Display::current());
}

} // namespace console
