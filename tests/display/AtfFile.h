#pragma once

#include <algorithm>
#include <array>
#include <string>

namespace tests {

/// A compressed picture of one colour. Each format is told by its block, or by two where the alpha is a picture of its
/// own; without one it is not in the file.
struct AtfFile {
    enum Format { DXT, OTHER, ETC1, ETC2 };

    int version = 3;
    bool hasAlpha = false;
    int widthPower = 3;
    int heightPower = 3;
    int levels = 4;
    std::array<std::string, 4> blocks{};

    std::string bytes() const {
        std::string body{char(hasAlpha ? 5 : 3), char(widthPower), char(heightPower), char(levels)};
        for (int i = 0; i < levels; ++i)
            for (int format = 0; format < (version < 3 ? 3 : 4); ++format)
                addPart(body, blocks[size_t(format)], format, i);
        return version == 0 ? "ATF" + number(body.size(), 3) + body
                            : std::string("ATF\0\0\0\xFF", 7) + char(version) + number(body.size(), 4) + body;
    }

    // Blocks of one colour.
    static std::string dxt(uint16_t rgb565) {
        const std::string color{char(rgb565), char(rgb565 >> 8)};
        return color + color + std::string(4, '\0');
    }
    static std::string etc(uint8_t red, uint8_t green, uint8_t blue) {
        return {char(red & 0xF8), char(green & 0xF8), char(blue & 0xF8), 2, 0, 0, 0, 0};
    }
    static std::string dxtAlpha(uint8_t alpha) { return std::string(2, char(alpha)) + std::string(6, '\0'); }
    static std::string etcAlpha(uint8_t alpha) { return char(alpha) + std::string(7, '\0'); }

private:
    static std::string number(size_t value, int size) {
        std::string bytes;
        while (size-- > 0)
            bytes += char(value >> 8 * size);
        return bytes;
    }
    void addPart(std::string& body, const std::string& block, int format, int level) const {
        const int width = std::max(1, 1 << widthPower >> level), height = std::max(1, 1 << heightPower >> level);
        const int count = ((width + 3) / 4) * ((height + 3) / 4);
        std::string part;
        const bool isDouble = format == ETC1 && hasAlpha;
        for (size_t from = 0; from < block.size(); from += isDouble ? 8 : block.size())
            for (int i = 0; i < count; ++i)
                part += isDouble ? block.substr(from, 8) : block;
        if (format == OTHER && !block.empty())
            part.assign(size_t(std::max(width, 8)) * size_t(std::max(height, 8)) / 2, block[0]);
        body += number(part.size(), version == 0 ? 3 : 4) + part;
    }
};

} // namespace tests
