#pragma once

#include <cstdint>
#include <optional>

namespace corelib {

/// The server's clock: the time that its answers bear and what has passed since, in the server's own time zone. A
/// player who turns the device's clock does not move it.
class ServerTime {
public:
    /// From the device's clock, until the server has answered.
    static void init();
    /// So late it was when the server wrote its answer, `mostAge` milliseconds ago at most: then it was asked.
    static void setTimeStampInMilliSeconds(double timeStamp, double mostAge = 0);
    /// Whole hours.
    static void setTimeZone(int hours);
    static int getServerTimeZone();

    /// Since 1970, in the server's zone: read as UTC it shows the server's wall clock.
    static double getServerTimeInMilliSeconds();
    /// Server time minus the device's clock at the last answer.
    static double getLocalTimeOffset();

    /// While it lives, what the server wrote at that moment is being handled.
    class News {
    public:
        explicit News(double timeStamp);
        News(const News&) = delete;
        ~News();

    private:
        std::optional<double> _former;
    };
    /// Milliseconds since the server wrote them; 0 when none are being handled. Those that were missed come later, all
    /// at once.
    static double newsAge();

    /// "09:05:07.004" on the server's wall clock.
    static const char* timeOfDay(char (&buffer)[16]);
};

/// Seconds that the server counted down to something, going on by themselves: since it wrote so, however long its news
/// were on their way.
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
