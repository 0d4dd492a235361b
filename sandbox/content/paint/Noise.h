#pragma once

#include <cmath>
#include <cstdint>

namespace sandbox::content {

/// The same number between 0 and 1 for the same place, each time.
inline float chance(int x, int y, int seed = 0) {
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + uint32_t(seed) * 2246822519u;
    h = (h ^ (h >> 13)) * 1274126177u;
    h ^= h >> 16;
    return float(h & 0xffffff) / float(0x1000000);
}

/// Smooth hills of chance, one to each unit of length. With `period` above 0 they repeat.
inline float hills(float x, float y, int seed = 0, int period = 0) {
    const float left = std::floor(x);
    const float top = std::floor(y);
    const float u = x - left;
    const float v = y - top;
    const float su = u * u * u * (u * (u * 6 - 15) + 10);
    const float sv = v * v * v * (v * (v * 6 - 15) + 10);
    const auto corner = [&](int dx, int dy) {
        int cx = int(left) + dx;
        int cy = int(top) + dy;
        if (period > 0) {
            cx = ((cx % period) + period) % period;
            cy = ((cy % period) + period) % period;
        }
        return chance(cx, cy, seed);
    };
    const float above = corner(0, 0) * (1 - su) + corner(1, 0) * su;
    const float below = corner(0, 1) * (1 - su) + corner(1, 1) * su;
    return above * (1 - sv) + below * sv;
}

/// Hills upon hills, each half as long and half as high: clouds, stone, ground. Between 0 and 1, mostly around 0.5.
inline float clouds(float x, float y, int octaves, int seed = 0, int period = 0) {
    float sum = 0;
    float weight = 0.5f;
    float total = 0;
    for (int i = 0; i < octaves; ++i) {
        sum += hills(x, y, seed + i * 17, period) * weight;
        total += weight;
        weight *= 0.5f;
        x *= 2;
        y *= 2;
        period *= 2;
    }
    return sum / total;
}

} // namespace sandbox::content
