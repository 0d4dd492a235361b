#include "game/data/TimeUtils.h"

#include "corelib/ServerTime.h"
#include "corelib/StringUtil.h"
#include "game/dictionary/Texts.h"

#include <array>
#include <ctime>

namespace game::data {

using corelib::StringUtil;

namespace {

struct Unit {
    const char* name;
    unsigned seconds;

    std::string write(unsigned count, bool isShort) const {
        return std::to_string(count) + " " +
               (isShort ? getText("interval.short_name." + std::string(name))
                        : StringUtil::declension(count, getText("interval.declensions." + std::string(name))));
    }
};

constexpr std::array<Unit, 4> UNITS{{{"day", TimeUtils::SECONDS_IN_DAY}, {"hour", TimeUtils::SECONDS_IN_HOUR},
    {"minute", TimeUtils::SECONDS_IN_MINUTE}, {"second", 1}}};

} // namespace

std::string TimeUtils::intervalToString(unsigned seconds, bool isShort) {
    for (size_t i = 0; i < UNITS.size(); ++i) {
        const unsigned count = seconds / UNITS[i].seconds;
        if (count == 0)
            continue;
        const unsigned next = i + 1 < UNITS.size() ? seconds % UNITS[i].seconds / UNITS[i + 1].seconds : 0;
        return UNITS[i].write(count, isShort) + (next != 0 ? " " + UNITS[i + 1].write(next, isShort) : "");
    }
    return "";
}

std::string TimeUtils::secondsToTimeString(int seconds, bool showDays, bool hideHoursIfBig) {
    const int days = showDays ? seconds / SECONDS_IN_DAY : 0;
    const std::string dayPart = days > 0 ? UNITS[0].write(unsigned(days), false) + " " : "";
    if (days > 0 && hideHoursIfBig)
        return dayPart;
    return (days > 0 ? dayPart + " " : "") + StringUtil::secondsToTimeString(seconds - days * SECONDS_IN_DAY);
}

std::string TimeUtils::getTimeDescription(uint32_t timestamp, bool needTime) {
    const std::time_t onServer = std::time_t(timestamp) + corelib::ServerTime::getServerTimeZone() * SECONDS_IN_HOUR;
    std::tm date{};
    gmtime_r(&onServer, &date);
    const auto two = [](int number) { return StringUtil::addLeadingZeroes(number); };
    return (needTime ? two(date.tm_hour) + ":" + two(date.tm_min) + " " : "") + two(date.tm_mday) + "." +
           two(date.tm_mon + 1) + "." + std::to_string(date.tm_year + 1900);
}

unsigned TimeUtils::parseTimeString(const std::string& time) {
    unsigned seconds = 0;
    unsigned unit = SECONDS_IN_HOUR;
    for (const auto& piece : StringUtil::split(time, ':')) {
        seconds += unsigned(std::strtoul(piece.c_str(), nullptr, 10)) * unit;
        unit /= 60;
    }
    return seconds;
}

} // namespace game::data
