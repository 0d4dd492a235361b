#pragma once

#include <string>

namespace tests {

inline std::string decodeBase64(const std::string& text) {
    constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string bytes;
    uint32_t bits = 0;
    int count = 0;
    for (const char digit : text.substr(0, text.find('='))) {
        bits = bits << 6 | uint32_t(DIGITS.find(digit));
        if ((count += 6) >= 8)
            bytes += char(bits >> (count -= 8));
    }
    return bytes;
}

} // namespace tests
