#include "platform/Utf8.h"

#include <cstdint>

namespace platform {

namespace {

constexpr char32_t BROKEN = 0xFFFD;

// Takes one character off the text.
char32_t takeCharacter(std::string_view& text) {
    const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
    const uint8_t first = byte(0);
    const size_t length = first < 0x80                    ? 1
                          : first >= 0xC2 && first < 0xE0 ? 2
                          : (first & 0xF0) == 0xE0        ? 3
                          : first >= 0xF0 && first < 0xF5 ? 4
                                                          : 0;
    char32_t character = length == 1 ? first : first & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xC0) != 0x80) {
            text.remove_prefix(1);
            return BROKEN;
        }
        character = character << 6 | (byte(i) & 0x3F);
    }
    constexpr char32_t LEAST[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = character >= 0xD800 && character < 0xE000;
    const bool isGood = length > 0 && character >= LEAST[length] && character < 0x110000 && !isSurrogate;
    text.remove_prefix(isGood ? length : 1);
    return isGood ? character : BROKEN;
}

} // namespace

std::u32string fromUtf8(std::string_view text) {
    std::u32string characters;
    characters.reserve(text.size());
    while (!text.empty())
        characters += takeCharacter(text);
    return characters;
}

std::string toUtf8(std::u32string_view characters) {
    std::string text;
    text.reserve(characters.size());
    for (const char32_t c : characters) {
        if (c < 0x80) {
            text += char(c);
            continue;
        }
        const int extra = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        constexpr uint8_t MARKS[] = {0, 0xC0, 0xE0, 0xF0};
        text += char(MARKS[extra] | c >> (6 * extra));
        for (int i = extra - 1; i >= 0; --i)
            text += char(0x80 | (c >> (6 * i) & 0x3F));
    }
    return text;
}

std::string repairUtf8(std::string_view text) {
    return toUtf8(fromUtf8(text));
}

} // namespace platform
