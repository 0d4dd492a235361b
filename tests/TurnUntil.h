#pragma once

#include "platform/Loop.h"

#include <chrono>

namespace tests {

/// Turns the loop until it is so; the clock hardly moves. For answers that come over real lines. False when it takes
/// too long.
inline bool turnUntil(platform::Loop& loop, platform::ManualClock& clock, const std::function<bool()>& isDone) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!isDone()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        loop.turn(1);
        clock.advance(1);
    }
    return true;
}

} // namespace tests
