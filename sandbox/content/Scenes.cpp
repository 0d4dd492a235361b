#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Landscape.h"
#include "sandbox/content/paint/Noise.h"

#include <cmath>

namespace sandbox::content {

namespace {

/// Sharp crests, as mountains have them; 0 to 1.
float crests(float x, float z, int octaves, int seed) {
    float sum = 0;
    float weight = 0.5f;
    float before = 1;
    for (int i = 0; i < octaves; ++i) {
        const float ridge = 1 - std::abs(hills(x, z, seed + i * 13) * 2 - 1);
        before = ridge * ridge * before;
        sum += before * weight;
        weight *= 0.5f;
        before = std::min(1.0f, before * 2.0f);
        x = x * 2.03f + 3.1f;
        z = z * 2.03f + 1.7f;
    }
    return sum;
}

/// evening WIDTH HEIGHT: a castle above a lake, the sun sets behind the mountains.
Picture evening(const Words& words) {
    Landscape land;
    land.width = words.number(0);
    land.height = words.number(1);
    land.eye = {-2.4f, 1.55f, -8.6f};
    land.target = {0.7f, 1.95f, 0};
    land.zoom = 2.0f;
    land.waterLevel = 0;
    land.snowLevel = 3.4f;
    land.ground = [](float x, float z) {
        const float fromCastle = std::hypot(x - 0.9f, (z - 0.6f) * 0.9f);
        const float rock = clouds(x * 2.2f, z * 2.2f, 5, 11) - 0.5f;
        float height = -0.55f + 0.5f * (clouds(x * 0.5f, z * 0.5f, 4, 13) - 0.35f);
        // The castle's rock rises from the lake.
        height = std::max(height, 1.42f * smooth(2.1f, 1.15f, fromCastle + rock * 1.2f) - 0.4f +
                                      rock * 0.10f * smooth(0.9f, 1.5f, fromCastle));
        const float behind = smooth(3.5f, 15.0f, z + std::abs(x - 1.5f) * 0.25f);
        const float aside = smooth(3.4f, 9.0f, std::abs(x + 0.8f) - z * 0.12f);
        height += std::max(behind * 6.8f, aside * 4.2f) * crests(x * 0.17f + 2.2f, z * 0.17f, 8, 15);
        return height;
    };
    land.castle = {0.9f, 1.0f, 0.6f};
    land.castleSize = 0.78f;
    land.sun = {-0.50f, 0.17f, 0.85f};
    land.sunlight = light(0xFFB870, 3.6f);
    land.shade = light(0x7468C8, 0.62f);
    land.zenith = light(0x2B2566);
    land.horizon = light(0xFF9A78, 0.95f);
    land.mistColour = light(0xB878A8, 0.75f);
    land.mist = 0.022f;
    land.lowMist = 0.05f;
    land.cloudCover = 0.55f;
    land.stars = 0.6f;
    land.windows = 1.5f;
    land.grass = light(0x55683A);
    return land.paint();
}

/// island WIDTH HEIGHT: a green island with a white castle in the morning.
Picture island(const Words& words) {
    Landscape land;
    land.width = words.number(0);
    land.height = words.number(1);
    land.eye = {-1.6f, 2.5f, -10.5f};
    land.target = {0, 1.05f, 0};
    land.zoom = 2.1f;
    land.waterLevel = 0;
    land.snowLevel = 3.2f;
    land.ground = [](float x, float z) {
        const float rock = clouds(x * 1.4f, z * 1.4f, 5, 21) - 0.5f;
        const float away = std::hypot(x, z * 0.9f) + rock * 1.6f;
        float height = -0.5f + 1.05f * smooth(4.6f, 2.2f, away) + rock * 0.35f * smooth(4.4f, 3.0f, away);
        height += 1.15f * smooth(2.1f, 1.0f, std::hypot(x, z - 0.3f) + rock * 0.8f);
        height += 3.1f * smooth(4.6f, 1.0f, std::hypot(x + 1.1f, z - 3.6f)) * crests(x * 0.35f + 5, z * 0.35f, 7, 25);
        const float far = smooth(9.0f, 20.0f, z) * crests(x * 0.12f + 1, z * 0.12f, 7, 27);
        return std::max(height, far * 3.6f - 0.9f);
    };
    land.castle = {0, 1.62f, 0.3f};
    land.castleSize = 0.72f;
    land.sun = {-0.62f, 0.55f, -0.45f};
    land.sunlight = light(0xFFE9C0, 2.7f);
    land.shade = light(0x78A8F0, 0.75f);
    land.zenith = light(0x2F78D8);
    land.horizon = light(0xBFE6F4, 1.0f);
    land.mistColour = light(0xA8D4EE, 0.95f);
    land.mist = 0.016f;
    land.lowMist = 0.01f;
    land.cloudCover = 0.52f;
    land.windows = 0.25f;
    land.grass = light(0x6FA83A);
    land.roof = light(0x3A6FD0);
    return land.paint();
}

} // namespace

void addScenes(Recipes& recipes) {
    recipes["evening"] = {evening};
    recipes["island"] = {island};
}

} // namespace sandbox::content
