#include "corelib/ByteArrayUtil.h"

#include <cstdint>

namespace corelib {

std::string ByteArrayUtil::toHexString(std::string_view bytes) {
    constexpr char DIGITS[] = "0123456789ABCDEF";
    if (bytes.empty())
        return "";
    std::string text = "\n";
    for (size_t i = 0; i < bytes.size(); ++i) {
        const auto byte = uint8_t(bytes[i]);
        text += {DIGITS[byte >> 4], DIGITS[byte & 15], ' '};
        if ((i + 1) % 24 == 0)
            text += '\n';
        else if ((i + 1) % 4 == 0)
            text += " | ";
    }
    text.pop_back();
    return text;
}

std::string ByteArrayUtil::toHexStringFull(std::string_view bytes, size_t position) {
    return toHexString(bytes) + "\npos=" + std::to_string(position) + "; len=" + std::to_string(bytes.size());
}

std::string ByteArrayUtil::toPlainString(std::string_view bytes, size_t bytesInGroup, size_t bytesInLine) {
    std::string text = "\n";
    for (size_t i = 0; i < bytes.size(); ++i) {
        const auto byte = uint8_t(bytes[i]);
        // The log is UTF-8: a byte above 127 is the character of that code.
        if (byte >= 128)
            text += {char(0xC0 | byte >> 6), char(0x80 | (byte & 63))};
        else
            text += byte < 32 && byte != '\r' ? '?' : char(byte);
        const size_t count = i + 1;
        if (count == bytes.size())
            break;
        if (count % bytesInLine == 0)
            text += '\n';
        else if (count % bytesInGroup == 0)
            text += " | ";
    }
    return text;
}

} // namespace corelib
