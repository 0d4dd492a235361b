/*
 * Paints soft pictures of light pixel by pixel, each from one colour. The round shapes only give a
 * strength for a distance and a direction: round() asks for it at each pixel inside the circle and
 * light() turns it into colour, so a new shape needs no loop of its own. The sign is built from
 * blurred masks of an icon and the mist from noise; both go past these helpers and mix their
 * whites themselves.
 */
#include "sandbox/content/moving/Light.h"

#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Noise.h"

#include <numbers>

namespace sandbox::content {

namespace {

/// Hot in the middle, the colour itself where the light grows weak.
Colour light(uint32_t colour, float strength) {
    // Shapes add several lights up and may pass 1. At a strength of 0.5 the share of white is 0.8
    // * 0.0625 = 0.05, at 1 it is 0.8.
    const float value = std::clamp(strength, 0.0f, 1.0f);
    return mix(rgb(colour), rgb(0xFFFFFF), 0.8f * std::pow(value, 4.0f)) * value;
}

/// `shape` takes the distance from the middle, 1 at the edge, and the direction from 0 to 1.
template <typename Shape>
Picture round(int size, uint32_t colour, const Shape& shape) {
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Measured at the middle of the pixel: with size 64 the first column gives -0.984 and
            // the last 0.984, so neither side is favoured.
            const float dx = (float(x) + 0.5f) / float(size) * 2 - 1;
            const float dy = (float(y) + 0.5f) / float(size) * 2 - 1;
            const float away = std::hypot(dx, dy);
            // The shapes rely on this limit: beyond it 1 - away is negative, and a fractional
            // power of that is not a number.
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
        // Long ones and short ones; they grow thinner outwards.
        const float ray = hills(around * float(rays), 0.5f, 5, rays) * 0.6f +
                          hills(around * float(rays) * 3, 1.5f, 6, 3 * rays) * 0.4f;
        const float core = std::exp(-away * away * 34);
        // The growing exponent thins the rays: where `ray` is 0.8, 0.64 of it is left at the
        // middle, but 0.26 at a distance of 0.8, where the exponent is 6.
        return core + 1.5f * std::pow(ray, 2 + 5 * away) * std::pow(1 - away, 1.5f) * smooth(0, 0.2f, away);
    });
}

Picture twinkle(int size, uint32_t colour) {
    return round(size, colour, [](float away, float around) {
        const float angle = around * 2 * std::numbers::pi_v<float>;
        // The sum of the roots is below 1 only in a star along the axes: (0.5, 0) gives 0.71 and
        // is lit, (0.25, 0.25) gives 1 and gets nothing from the points.
        const float points = std::sqrt(std::abs(away * std::cos(angle))) + std::sqrt(std::abs(away * std::sin(angle)));
        return 1.5f * std::max(0.0f, 1 - points) + 0.9f * std::exp(-away * away * 18);
    });
}

Picture ring(int size, uint32_t colour) {
    return round(size, colour, [](float away, float around) {
        const float rough = 0.05f * (clouds(around * 14, away * 4, 3, 9, 14) - 0.5f);
        // The crest lies at 0.8 and falls off about three times as slowly inwards: without
        // roughness, 0.87 and 0.58 are equally bright.
        const float edge = (away + rough - 0.8f) / (away > 0.8f ? 0.07f : 0.22f);
        return std::exp(-edge * edge) * 0.85f * (1 - smooth(0.93f, 1, away));
    });
}

Picture streak(int size, uint32_t colour) {
    // Between two circles that meet at both ends.
    return round(size, colour, [](float away, float around) {
        const float angle = (around - 0.5f) * 2 * std::numbers::pi_v<float>;
        const float x = away * std::cos(angle);
        const float y = away * std::sin(angle);
        const float inner = std::hypot(x - 0.5f, y + 0.05f) - 0.97f;
        // Positive only inside the outer circle and outside the inner one. Full strength is
        // reached 1/7 deep, which keeps both edges soft.
        const float depth = std::min(0.97f - away, inner);
        return x > 0.5f ? 0 : std::clamp(depth * 7, 0.0f, 1.0f) * (0.2f + 0.8f * smooth(-0.8f, 0.6f, y));
    });
}

Picture sign(const std::string& icon, int size, uint32_t colour) {
    const int margin = size / 5;
    const Mask shape = Icons::shape(icon, size - 2 * margin, margin);
    const Mask halo = shape.blurred(float(size) * 0.06f);
    // Shrunk before it is blurred, so that thin parts and edges count as less deep and stay closer
    // to the colour.
    const Mask deep = shape.grown(-float(size) * 0.006f).blurred(float(size) * 0.016f);
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // The glow around it, and in it more light the deeper and the higher.
            const float height = 1 - float(y) / float(size);
            const float white = std::clamp(0.25f + 0.75f * deep.at(x, y) * height, 0.0f, 0.95f);
            const Colour body = mix(rgb(colour), rgb(0xFFFFFF), white) * shape.at(x, y);
            picture.at(x, y) = body.over(rgb(colour) * std::min(1.0f, halo.at(x, y) * 1.1f));
        }
    return picture;
}

Picture mist(int width, int height, uint32_t colour, int seed) {
    Picture picture(width, height);
    const float size = float(height);
    const Colour own = rgb(colour);
    const float paleness = smooth(0.1f, 0.6f, std::max({own.r, own.g, own.b})); // Smoke stays dark.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float dx = (float(x) + 0.5f) / float(width) * 2 - 1;
            const float dy = (float(y) + 0.5f) / float(height) * 2 - 1;
            // Torn lengthwise, as wind does it.
            const float bend = 0.7f * clouds(float(x) / size * 1.6f, float(y) / size * 1.6f, 2, seed + 5);
            // Both axes are divided by the height, so a wider picture shows more mist, not
            // stretched mist. The larger factor for y packs the pattern tighter downwards, which
            // draws it out sideways.
            const float veil = clouds(float(x) / size * 1.7f + bend, float(y) / size * 4.4f + bend, 5, seed);
            const float body = std::max(0.0f, 1 - dx * dx - dy * dy);
            // A veil of 0.2 or less leaves a hole, as 0.2 * 2.1 - 0.42 is 0. `body` is 0 outside
            // the ellipse, so the mist ends before the border.
            const float cover = smooth(0.05f, 0.95f, std::sqrt(body) * (veil * 2.1f - 0.42f)) * smooth(0, 0.3f, body);
            const float lit = std::clamp(0.55f + 1.5f * (veil - 0.5f) - 0.35f * dy, 0.0f, 1.0f);
            picture.at(x, y) = mix(rgb(colour), rgb(0xF4F6FF), (0.35f + 0.6f * lit) * paleness) * (cover * 0.8f);
        }
    return picture;
}

} // namespace sandbox::content
