#include "corelib/StringUtil.h"

#include "platform/Numbers.h"
#include "platform/Utf8.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace corelib {

namespace {

constexpr int64_t MINUTE = 60;
constexpr int64_t HOUR = 3600;
constexpr int64_t DAY = 86400;

std::string clock(int64_t seconds) {
    return StringUtil::addLeadingZeroes(seconds / HOUR) + ":" + StringUtil::addLeadingZeroes(seconds % HOUR / MINUTE) +
           ":" + StringUtil::addLeadingZeroes(seconds % MINUTE);
}

// Latin letters, digits, "_" and "." are one byte; А to Я and а to я are two: D0 90..BF and D1 80..8F.
size_t validLength(std::string_view text) {
    const auto first = static_cast<unsigned char>(text[0]);
    if (std::isalnum(first) || first == '_' || first == '.')
        return 1;
    if (text.size() < 2)
        return 0;
    const auto second = static_cast<unsigned char>(text[1]);
    return (first == 0xD0 && second >= 0x90 && second <= 0xBF) || (first == 0xD1 && second >= 0x80 && second <= 0x8F)
               ? 2
               : 0;
}

} // namespace

std::string StringUtil::replaceAll(std::string text, std::string_view from, std::string_view to) {
    for (size_t at = text.find(from); at != std::string::npos && !from.empty(); at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return text;
}

std::string StringUtil::replacer(std::string text, const Replacements& replacements) {
    for (const auto& [key, value] : replacements)
        text = replaceAll(std::move(text), "$(" + key + ")$", value);
    return text;
}

std::string StringUtil::declension(int64_t value, std::string_view forms) {
    const auto all = split(forms, ',');
    if (all.size() == 3 && all[1] == all[2]) // "day,days,days": such languages count 21 days, not 21 day.
        return all[std::abs(value) == 1 ? 0 : 1];
    const int64_t hundred = std::abs(value) % 100;
    const int64_t decisive = hundred > 20 ? hundred % 10 : hundred;
    const size_t form = decisive == 1 ? 0 : decisive >= 2 && decisive <= 4 ? 1 : 2;
    return form < all.size() ? all[form] : "";
}

std::string StringUtil::formatStringWithDeclension(std::string text, int64_t value) {
    const size_t open = text.find("$([");
    const size_t close = open == std::string::npos ? open : text.find("])$", open);
    if (close == std::string::npos)
        return text;
    const std::string forms = text.substr(open + 3, close - open - 3);
    return text.replace(open, close + 3 - open, declension(value, forms));
}

std::string StringUtil::secondsToTimeString(
    int64_t seconds, std::string_view daysDeclensionLabel, bool hideHoursIfBig) {
    const int64_t days = daysDeclensionLabel.empty() ? 0 : seconds / DAY;
    if (days == 0)
        return clock(seconds);
    const std::string dayPart = std::to_string(days) + " " + declension(days, daysDeclensionLabel);
    return hideHoursIfBig ? dayPart : dayPart + " " + clock(seconds % DAY);
}

std::string StringUtil::secondsToDaysDeclension(int64_t seconds, std::string_view daysLabel) {
    return std::to_string(seconds / DAY) + " " + declension(seconds / DAY, daysLabel);
}

std::string StringUtil::msToTimeString(int64_t milliseconds) {
    return clock(milliseconds / 1000);
}

std::string StringUtil::addLeadingZeroes(int64_t value, int charsCount) {
    std::string text = std::to_string(value);
    if (text.size() < size_t(charsCount))
        text.insert(0, size_t(charsCount) - text.size(), '0');
    return text;
}

std::string StringUtil::getShortNumberString(int32_t number) {
    int64_t size = std::abs(int64_t(number));
    int64_t unit = 1;
    size_t suffix = 0;
    for (; size / unit >= 1000; ++suffix)
        unit *= 1000;
    // Whole part, then as many digits after the point as fit into four characters.
    std::string text = std::to_string(size / unit);
    const std::string digits = addLeadingZeroes(size % unit, int(suffix) * 3);
    if (suffix > 0 && text.size() < 3) {
        text += "." + digits.substr(0, 3 - text.size());
        text.erase(text.find_last_not_of('0') + 1);
        if (text.back() == '.')
            text.pop_back();
    }
    if (suffix > 0)
        text += "KMBT"[suffix - 1];
    return number < 0 ? "-" + text : text;
}

std::string StringUtil::removeNotValidEOL(std::string text) {
    return replaceAll(replaceAll(std::move(text), "\r", ""), "\\n", "\n");
}

std::string StringUtil::removeNoValidChars(std::string_view text) {
    std::string valid;
    while (!text.empty()) {
        const size_t length = validLength(text);
        valid += text.substr(0, length);
        text.remove_prefix(std::max<size_t>(length, 1));
    }
    return valid;
}

std::string StringUtil::insertStringAt(const std::string& text, std::string_view inserted, int index) {
    auto characters = platform::fromUtf8(text);
    const auto place = std::min(size_t(std::max(index, 0)), characters.size());
    characters.insert(place, platform::fromUtf8(inserted));
    return platform::toUtf8(characters);
}

std::vector<int> StringUtil::stringToIntArray(std::string_view text) {
    std::vector<int> numbers;
    for (const auto& piece : split(text, ',')) {
        const std::string trimmed(trim(piece));
        char* end = nullptr;
        const double value = std::strtod(trimmed.c_str(), &end);
        numbers.push_back(*end == '\0' ? platform::toInt(value) : 0);
    }
    return numbers;
}

std::vector<std::string> StringUtil::split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (;;) {
        const size_t end = text.find(separator);
        pieces.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos)
            return pieces;
        text.remove_prefix(end + 1);
    }
}

std::string StringUtil::join(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string text;
    for (size_t i = 0; i < pieces.size(); ++i) {
        if (i > 0)
            text += separator;
        text += pieces[i];
    }
    return text;
}

std::string_view StringUtil::trim(std::string_view text) {
    constexpr std::string_view BLANKS = " \t\r\n";
    const size_t first = text.find_first_not_of(BLANKS);
    return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(BLANKS) + 1 - first);
}

} // namespace corelib
