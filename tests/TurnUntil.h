#pragma once

#include "platform/Loop.h"

namespace tests {

/// Lets time go by until it is so. False when it takes too long.
inline bool turnUntil(platform::Loop& loop, const std::function<bool()>& isDone) {
    const int64_t end = loop.now() + 20'000;
    while (!isDone()) {
        if (loop.now() >= end)
            return false;
        loop.advance(1);
    }
    return true;
}

} // namespace tests
