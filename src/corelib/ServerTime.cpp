#include "corelib/ServerTime.h"

#include "platform/Loop.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <utility>

namespace corelib {

namespace {

constexpr double HOUR = 3'600'000;

struct State {
    double lastSetTimeStamp = 0;
    int64_t lastSetTimer = 0;
    double localTimeOffset = 0;
    int zoneHours = 0;
    std::optional<double> newsTimeStamp; ///< Of what is being handled.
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

/// The server's, in no zone.
double universalTime() {
    return state().lastSetTimeStamp + double(now() - state().lastSetTimer);
}

} // namespace

void ServerTime::init() {
    setTimeStampInMilliSeconds(deviceTime());
}

void ServerTime::setTimeStampInMilliSeconds(double timeStamp, double mostAge) {
    // What was held up on its way tells an old time: the clock is turned only as far as it must be wrong.
    state().lastSetTimeStamp = std::clamp(universalTime(), timeStamp, timeStamp + mostAge);
    state().lastSetTimer = now();
    state().localTimeOffset = universalTime() - deviceTime();
}

void ServerTime::setTimeZone(int hours) {
    state().zoneHours = hours;
}

int ServerTime::getServerTimeZone() {
    return state().zoneHours;
}

double ServerTime::getServerTimeInMilliSeconds() {
    return universalTime() + state().zoneHours * HOUR;
}

double ServerTime::getLocalTimeOffset() {
    return state().localTimeOffset;
}

ServerTime::News::News(double timeStamp) : _former(std::exchange(state().newsTimeStamp, timeStamp)) {}

ServerTime::News::~News() {
    state().newsTimeStamp = _former;
}

double ServerTime::newsAge() {
    return std::max(0.0, universalTime() - state().newsTimeStamp.value_or(universalTime()));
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
    _lastSetTimer = now() - int64_t(ServerTime::newsAge());
}

} // namespace corelib
