#include "platform/Clock.h"

#include <chrono>
#include <ctime>

namespace platform {

namespace {

int64_t bootMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now); // CLOCK_MONOTONIC stands still while the device sleeps.
    return int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1'000'000;
}

} // namespace

int64_t SystemClock::milliseconds() const {
    static const int64_t start = bootMilliseconds();
    return bootMilliseconds() - start;
}

int64_t SystemClock::wallMilliseconds() const {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

} // namespace platform
