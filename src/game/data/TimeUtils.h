#pragma once

#include <cstdint>
#include <string>

namespace game::data {

/// Times as the player reads them, in the player's language.
class TimeUtils {
public:
    static constexpr int SECONDS_IN_MINUTE = 60;
    static constexpr int SECONDS_IN_HOUR = 3600;
    static constexpr int SECONDS_IN_DAY = 86400;
    static constexpr int SECONDS_IN_MONTH = 30 * SECONDS_IN_DAY;

    /// The two largest units: "2 days 5 hours"; nothing for 0.
    static std::string intervalToString(unsigned seconds, bool isShort = false);
    /// "1 day  01:02:03"
    static std::string secondsToTimeString(int seconds, bool showDays = true, bool hideHoursIfBig = false);
    /// By the server's clock: "14:05 03.07.2021".
    static std::string getTimeDescription(uint32_t timestamp, bool needTime = true);
    /// "1:30:00" is 5400; pieces that are no numbers count as 0.
    static unsigned parseTimeString(const std::string& time);
};

} // namespace game::data
