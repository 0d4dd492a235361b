#include "platform/Timer.h"

#include <algorithm>

namespace platform {

void Timer::start(int milliseconds, Callback<void()> handler) {
    _handler = std::move(handler);
    _milliseconds = milliseconds;
    _isRepeating = false;
    restart();
}

void Timer::startRepeating(int milliseconds, Callback<void()> handler) {
    start(std::max(milliseconds, 1), std::move(handler)); // Without a pause it would never let time go on.
    _isRepeating = true;
}

void Timer::restart() {
    schedule(Loop::current().now() + _milliseconds);
}

void Timer::schedule(int64_t moment) {
    _registration = Loop::current().at(moment, [this, moment] { fire(moment); });
}

void Timer::fire(int64_t moment) {
    _registration.reset();
    // Ticks keep their beat, but those that a long sleep left out are not made up for.
    if (_isRepeating)
        schedule(std::max(moment + _milliseconds, Loop::current().now()));
    const auto handler = _handler; // The handler may destroy this timer.
    handler();
}

} // namespace platform
