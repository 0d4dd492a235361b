#pragma once

#include <cstdint>
#include <string>

namespace corelib {

/// Texts of dates.
class DateUtil {
public:
    /// The device's local time of day: "09:05:07".
    static std::string getTimeString();
    /// "2026-01-31T09:05:07+0300", local.
    static std::string localDateText();
    /// "2026-01-31T06:05:07Z".
    static std::string utcDateText(int64_t milliseconds);
};

} // namespace corelib
