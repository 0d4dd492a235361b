#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <vector>

namespace sandbox::content {

/// Light between 0 and 1; colours are multiplied by their own coverage, so that they can be added and mixed.
struct Colour {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    Colour operator+(const Colour& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    Colour operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
    Colour& operator+=(const Colour& o) { return *this = *this + o; }
    /// The light changes, the coverage stays.
    Colour lit(float f) const { return {r * f, g * f, b * f, a}; }
    Colour over(const Colour& below) const { return *this + below * (1 - a); }
};

constexpr Colour rgb(uint32_t hex, float alpha = 1) {
    return {float(hex >> 16 & 255) / 255 * alpha, float(hex >> 8 & 255) / 255 * alpha, float(hex & 255) / 255 * alpha,
        alpha};
}

inline Colour mix(const Colour& a, const Colour& b, float t) {
    return a * (1 - t) + b * t;
}

inline float smooth(float from, float to, float value) {
    const float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

/// Colours from dark to light, or from top to bottom, evenly spread from 0 to 1.
class Ramp {
public:
    Ramp(std::initializer_list<uint32_t> hexes) {
        for (const uint32_t hex : hexes)
            _colours.push_back(rgb(hex));
    }
    Colour at(float value) const {
        const float place = std::clamp(value, 0.0f, 1.0f) * float(_colours.size() - 1);
        const size_t first = std::min(size_t(place), _colours.size() - 1);
        const size_t second = std::min(first + 1, _colours.size() - 1);
        return mix(_colours[first], _colours[second], place - float(first));
    }

private:
    std::vector<Colour> _colours;
};

} // namespace sandbox::content
