#pragma once

#include <cstdint>
#include <fstream>
#include <string>

namespace tests {

/// One channel that stands at one level: whoever hears it knows what it hears.
inline void writeWav(const std::string& path, double seconds, int16_t level, uint32_t rate = 44100) {
    std::string bytes = "RIFF....WAVEfmt ";
    const auto number = [&](uint32_t value, int count) {
        for (int i = 0; i < count; ++i)
            bytes += char(value >> (8 * i) & 255);
    };
    const uint32_t frames = uint32_t(seconds * rate);
    number(16, 4);
    number(1, 2);
    number(1, 2);
    number(rate, 4);
    number(rate * 2, 4);
    number(2, 2);
    number(16, 2);
    bytes += "data";
    number(frames * 2, 4);
    for (uint32_t i = 0; i < frames; ++i)
        number(uint16_t(level), 2);
    std::ofstream(path, std::ios::binary) << bytes;
}

} // namespace tests
