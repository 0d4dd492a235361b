#pragma once

#include <string>
#include <string_view>

namespace corelib {

/// Dumps of bytes for the log.
class ByteArrayUtil {
public:
    /// "00 01 02 03  | AB", 24 bytes a line, after a line feed.
    static std::string toHexString(std::string_view bytes);
    /// The same, followed by where the reader stands.
    static std::string toHexStringFull(std::string_view bytes, size_t position);
    /// One character a byte, what can't be shown as "?"; " | " after each group and a line feed after each line.
    static std::string toPlainString(std::string_view bytes, size_t bytesInGroup = 999999, size_t bytesInLine = 999999);
};

} // namespace corelib
