#pragma once

#include <algorithm>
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

/// Sharp crests, as mountains have them; 0 to 1.
inline float crests(float x, float y, int octaves, int seed) {
    float sum = 0;
    float weight = 0.5f;
    float before = 1;
    for (int i = 0; i < octaves; ++i) {
        const float ridge = 1 - std::abs(hills(x, y, seed + i * 13) * 2 - 1);
        before = ridge * ridge * before;
        sum += before * weight;
        weight *= 0.5f;
        before = std::min(1.0f, before * 2.0f);
        x = x * 2.03f + 3.1f;
        y = y * 2.03f + 1.7f;
    }
    return sum;
}

struct Trees {
    float distance; ///< From one to the next.
    float height;
    double smallest; ///< Of them all, as a part of the largest.
};

/// Each a cone around its own place; how high they reach above the ground.
static inline float trees(float x, float y, int seed, const Trees& wood) {
    float highest = 0;
    const int column = int(std::floor(x / wood.distance));
    const int row = int(std::floor(y / wood.distance));
    for (int dy = -1; dy <= 1; ++dy)
        for (int dx = -1; dx <= 1; ++dx) {
            const auto at = [&](int by) { return chance(column + dx, row + dy, seed + by); };
            const float treeX = (float(column + dx) + 0.15f + 0.7f * at(0)) * wood.distance;
            const float treeY = (float(row + dy) + 0.15f + 0.7f * at(1)) * wood.distance;
            const float size = float(wood.smallest) + float(1 - wood.smallest) * at(2);
            const float away = std::hypot(x - treeX, y - treeY) / (wood.distance * 0.62f * size);
            highest = std::max(highest, (1 - away) * wood.height * size);
        }
    return highest;
}

} // namespace sandbox::content
