#include "corelib/ServerTime.h"

#include "platform/Loop.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <utility>

namespace corelib {

namespace {

constexpr double HOUR = 3'600'000;
constexpr double LONGEST_WAY = 30'000; ///< More than that, and the server's clock has been set.

struct State {
    double lastSetTimeStamp = 0;
    int64_t lastSetTimer = 0;
    double localTimeOffset = 0;
    int zoneHours = 0;
    bool hasServerAnswered = false;
};

State& state() {
    static State instance;
    return instance;
}

int64_t now() {
    return platform::Loop::exists() ? platform::Loop::current().now() : 0;
}

double deviceTime() {
    return platform::Loop::exists() ? double(platform::Loop::current().clock().wallMilliseconds()) : 0;
}

} // namespace

void ServerTime::init() {
    setTimeStampInMilliSeconds(deviceTime());
    state().hasServerAnswered = false;
}

void ServerTime::setTimeStampInMilliSeconds(double timeStamp) {
    // What was held up on its way tells an old time: the answer that came quickest is nearest to the truth.
    const double lateness = state().lastSetTimeStamp + double(now() - state().lastSetTimer) - timeStamp;
    if (std::exchange(state().hasServerAnswered, true) && lateness > 0 && lateness < LONGEST_WAY)
        return;
    state().lastSetTimeStamp = timeStamp;
    state().lastSetTimer = now();
    state().localTimeOffset = timeStamp - deviceTime();
}

void ServerTime::setTimeZone(int hours) {
    state().zoneHours = hours;
}

int ServerTime::getServerTimeZone() {
    return state().zoneHours;
}

double ServerTime::getServerTimeInMilliSeconds() {
    return state().lastSetTimeStamp + state().zoneHours * HOUR + double(now() - state().lastSetTimer);
}

double ServerTime::getLocalTimeOffset() {
    return state().localTimeOffset;
}

const char* ServerTime::timeOfDay(char (&buffer)[16]) {
    const double day = 24 * HOUR;
    const double sinceMidnight = std::fmod(std::fmod(getServerTimeInMilliSeconds(), day) + day, day);
    const auto time = unsigned(sinceMidnight);
    std::snprintf(buffer, sizeof buffer, "%02u:%02u:%02u.%03u", time / 3'600'000 % 24, time / 60'000 % 60,
        time / 1000 % 60, time % 1000);
    return buffer;
}

int CountdownData::countdown() const {
    if (_countdown <= 0)
        return 0;
    return int(std::max<int64_t>(0, _countdown - (now() - _lastSetTimer) / 1000));
}

void CountdownData::setCountdown(int seconds) {
    _countdown = seconds;
    resetTimer();
}

void CountdownData::resetTimer() {
    _lastSetTimer = now();
}

} // namespace corelib
