#pragma once

#include <cstdint>

namespace particles {

/// Four shares from 0 (none) to 1 (full), colours not multiplied by alpha.
struct ColorArgb {
    float red = 1;
    float green = 1;
    float blue = 1;
    float alpha = 1;

    static constexpr ColorArgb fromArgb(uint32_t argb) {
        const auto share = [argb](int shift) { return float(argb >> shift & 0xFF) / 255; };
        return {share(16), share(8), share(0), share(24)};
    }
    friend bool operator==(const ColorArgb&, const ColorArgb&) = default;
};

} // namespace particles
