#include "sandbox/content/moving/Light.h"

#include "sandbox/content/paint/Noise.h"

#include <numbers>

namespace sandbox::content {

namespace {

/// Hot in the middle, the colour itself where the light grows weak.
Colour light(uint32_t colour, float strength) {
    const float value = std::clamp(strength, 0.0f, 1.0f);
    return mix(rgb(colour), rgb(0xFFFFFF), value * value * value) * value;
}

/// `shape` takes the distance from the middle, 1 at the edge, and the direction from 0 to 1.
template <typename Shape>
Picture round(int size, uint32_t colour, const Shape& shape) {
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float dx = (float(x) + 0.5f) / float(size) * 2 - 1;
            const float dy = (float(y) + 0.5f) / float(size) * 2 - 1;
            const float away = std::hypot(dx, dy);
            if (away < 1)
                picture.at(x, y) =
                    light(colour, shape(away, std::atan2(dy, dx) / (2 * std::numbers::pi_v<float>)+0.5f));
        }
    return picture;
}

} // namespace

Picture glow(int size, uint32_t colour) {
    return round(size, colour, [](float away, float) {
        const float core = std::exp(-away * away * 26);
        return core * 0.75f + 0.55f * std::pow(1 - away, 2.4f);
    });
}

Picture star(int size, uint32_t colour, int rays) {
    return round(size, colour, [rays](float away, float around) {
        const float ray = std::pow(hills(around * float(rays), 0.5f, 5, rays), 3.0f) * 1.3f;
        const float core = std::exp(-away * away * 30);
        return core + ray * std::pow(1 - away, 1.8f) * smooth(0.02f, 0.25f, away);
    });
}

Picture ring(int size, uint32_t colour) {
    return round(size, colour, [](float away, float around) {
        const float rough = 0.05f * (clouds(around * 14, away * 4, 3, 9, 14) - 0.5f);
        const float edge = (away + rough - 0.8f) / (away > 0.8f ? 0.07f : 0.22f);
        return std::exp(-edge * edge) * 0.85f * (1 - smooth(0.93f, 1, away));
    });
}

Picture mist(int width, int height, uint32_t colour, int seed) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float dx = (float(x) + 0.5f) / float(width) * 2 - 1;
            const float dy = (float(y) + 0.5f) / float(height) * 2 - 1;
            const float cloud = clouds(float(x) / float(height) * 3, float(y) / float(height) * 3, 4, seed);
            const float body = std::max(0.0f, 1 - dx * dx - dy * dy);
            const float cover = smooth(0.18f, 0.85f, body * (0.45f + cloud));
            // Lit from above.
            const float lit = std::clamp(0.62f + 0.30f * (cloud - 0.5f) * 2 - 0.30f * dy, 0.0f, 1.0f);
            picture.at(x, y) = mix(rgb(colour), rgb(0xFFFFFF), lit * 0.55f) * (cover * 0.85f);
        }
    return picture;
}

} // namespace sandbox::content
