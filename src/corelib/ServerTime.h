#pragma once

#include <cstdint>

namespace corelib {

/// The server's clock: the time of its latest answer and what has passed since, in the server's own time zone. A player
/// who turns the device's clock does not move it.
class ServerTime {
public:
    /// From the device's clock, until the server has answered.
    static void init();
    static void setTimeStampInMilliSeconds(double timeStamp);
    /// Whole hours.
    static void setTimeZone(int hours);
    static int getServerTimeZone();

    /// Since 1970, in the server's zone: read as UTC it shows the server's wall clock.
    static double getServerTimeInMilliSeconds();
    /// Server time minus the device's clock at the last answer.
    static double getLocalTimeOffset();
    /// "09:05:07.004" on the server's wall clock.
    static const char* timeOfDay(char (&buffer)[16]);
};

/// Seconds that the server counted down to something, going on by themselves.
class CountdownData {
public:
    explicit CountdownData(int seconds = 0) { setCountdown(seconds); }

    /// Whole seconds left, never below 0.
    int countdown() const;
    void setCountdown(int seconds);
    /// The full time again.
    void resetTimer();

private:
    int _countdown = 0;
    int64_t _lastSetTimer = 0;
};

} // namespace corelib
