#include "corelib/DateUtil.h"

#include "platform/Loop.h"

#include <ctime>

namespace corelib {

namespace {

std::string format(const std::tm& date, const char* form) {
    char text[40];
    return {text, std::strftime(text, sizeof text, form, &date)};
}

std::tm localDate() {
    const auto seconds = std::time_t(platform::Loop::current().clock().wallMilliseconds() / 1000);
    std::tm date{};
    localtime_r(&seconds, &date);
    return date;
}

} // namespace

std::string DateUtil::getTimeString() {
    return format(localDate(), "%H:%M:%S");
}

std::string DateUtil::localDateText() {
    return format(localDate(), "%Y-%m-%dT%H:%M:%S%z");
}

std::string DateUtil::utcDateText(int64_t milliseconds) {
    const auto seconds = std::time_t(milliseconds / 1000);
    std::tm date{};
    gmtime_r(&seconds, &date);
    return format(date, "%Y-%m-%dT%H:%M:%SZ");
}

} // namespace corelib
