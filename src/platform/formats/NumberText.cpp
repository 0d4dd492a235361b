#include "platform/formats/NumberText.h"

#include "platform/Numbers.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <locale>
#include <sstream>

namespace platform {

std::string shortestText(double value) {
    if (std::isnan(value))
        return "NaN";
    char buffer[400]; // A plain number may have three hundred digits.
    const bool isPlain = value == 0 || (std::abs(value) >= 1e-6 && std::abs(value) < 1e21);
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value == 0 ? 0.0 : value,
        isPlain ? std::chars_format::fixed : std::chars_format::general);
    return {buffer, end.ptr};
}

std::string fixedText(double value, int decimals) {
    if (!std::isfinite(value))
        value = 0;
    // Halves go away from zero: 2.5 is "3". The library would take them to the even neighbour.
    const double factor = std::pow(10, decimals);
    const double scaled = value * factor;
    if (std::abs(scaled - std::trunc(scaled)) == 0.5 && std::fma(value, factor, -scaled) == 0)
        value = (scaled + std::copysign(0.5, scaled)) / factor;
    char buffer[400];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, decimals);
    return {buffer, end.ptr};
}

std::string currencyText(double amount, std::string_view isoCode) {
    std::ostringstream text;
    try {
        text.imbue(std::locale(""));
    } catch (const std::runtime_error&) {
        // The device names a language that the system does not have: plain numbers will do.
    }
    text.setf(std::ios::fixed);
    text.precision(2);
    text << amount << ' ' << isoCode;
    return text.str();
}

namespace {

std::string_view skipBlanks(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r\n");
    return first == std::string_view::npos ? "" : text.substr(first);
}

// The library's reader also takes a second sign, and words like "infinity".
bool startsWithNumber(std::string_view text) {
    if (text.starts_with('.'))
        text.remove_prefix(1);
    return !text.empty() && std::isxdigit(static_cast<unsigned char>(text.front()));
}

/// The number that the text begins with. Of what follows, some libraries take more, and then refuse it all.
std::string decimalIn(std::string_view text) {
    size_t end = 0;
    const auto skip = [&](std::string_view characters, size_t most = std::string_view::npos) {
        const size_t start = end;
        while (end < text.size() && end - start < most && characters.find(text[end]) != std::string_view::npos)
            ++end;
        return end > start;
    };
    constexpr std::string_view DIGITS = "0123456789";
    skip(DIGITS);
    skip(".", 1);
    skip(DIGITS);
    const size_t exponent = end;
    if (skip("eE", 1)) {
        skip("+-", 1);
        if (!skip(DIGITS))
            end = exponent;
    }
    return std::string(text.substr(0, end));
}

} // namespace

int parseInt(std::string_view text, int fallback) {
    text = skipBlanks(text);
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+'))
        text.remove_prefix(1);
    const bool isHexadecimal = text.starts_with("0x") || text.starts_with("0X");
    if (isHexadecimal)
        text.remove_prefix(2);
    if (!startsWithNumber(text))
        return fallback;
    int64_t value = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value, isHexadecimal ? 16 : 10);
    return result.ec == std::errc() ? toInt(double(isNegative ? -value : value)) : fallback;
}

double parseNumber(std::string_view text, double fallback) {
    text = skipBlanks(text);
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+'))
        text.remove_prefix(1);
    if (!startsWithNumber(text))
        return fallback;
    // Not std::from_chars: the library of phones' compilers reads only whole numbers so.
    std::istringstream reader(decimalIn(text));
    reader.imbue(std::locale::classic());
    double value = 0;
    if (!(reader >> value))
        return fallback;
    return isNegative ? -value : value;
}

} // namespace platform
