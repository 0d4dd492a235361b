#include "sandbox/content/paint/Material.h"

#include "sandbox/content/paint/Noise.h"

#include <cmath>
#include <map>
#include <stdexcept>

namespace sandbox::content {

namespace {

struct Direction {
    float x;
    float y;
    float z;

    float dot(const Direction& o) const { return x * o.x + y * o.y + z * o.z; }
    Direction whole() const {
        const float length = std::sqrt(dot(*this));
        return {x / length, y / length, z / length};
    }
};

const Direction LAMP = Direction{-0.42f, -0.78f, 0.62f}.whole();
const Direction BETWEEN_LAMP_AND_EYE = Direction{LAMP.x, LAMP.y, LAMP.z + 1}.whole();
constexpr uint32_t LAMP_COLOUR = 0xFFF3D6;

} // namespace

const Material& Material::named(const std::string& name) {
    static const std::map<std::string, Material> ALL{
        {"gold", {.ramp = {0x3A1708, 0x7A3D12, 0xB8701D, 0xE3A233, 0xF6CE62, 0xFFE9A8, 0xFFFBE6},
                     .shine = 0.55f,
                     .polish = 26,
                     .grain = 0.03f,
                     .mirror = 0.10f,
                     .glow = 0x5A2A4A}},
        {"silver", {.ramp = {0x1D2036, 0x474E70, 0x7C86A8, 0xAEB9D2, 0xDCE5F2, 0xFFFFFF},
                       .shine = 0.55f,
                       .polish = 30,
                       .grain = 0.02f,
                       .mirror = 0.12f,
                       .glow = 0x35507A}},
        {"bronze", {.ramp = {0x24100B, 0x552718, 0x8A4A28, 0xB9713C, 0xE0A063, 0xFFD9A6},
                       .shine = 0.4f,
                       .polish = 20,
                       .grain = 0.05f,
                       .mirror = 0.08f,
                       .glow = 0x4A2440}},
        {"turquoise", {.ramp = {0x06263B, 0x0C4A63, 0x17808F, 0x2FB4BC, 0x7FE9E6, 0xE4FFFA},
                          .shine = 0.6f,
                          .polish = 34,
                          .glow = 0x1FA0A8}},
        {"emerald", {.ramp = {0x0C2A1E, 0x1A5A35, 0x39923F, 0x7CC647, 0xC3EB6E, 0xF6FFC9},
                        .shine = 0.5f,
                        .polish = 30,
                        .glow = 0x2A8A5A}},
        {"ruby", {.ramp = {0x2C0618, 0x6B0F2B, 0xB02440, 0xE4525A, 0xFF9B84, 0xFFE6D4},
                     .shine = 0.6f,
                     .polish = 34,
                     .glow = 0xA0285A}},
        {"amethyst", {.ramp = {0x180B36, 0x3A1F6B, 0x6A3FA8, 0x9C6BDA, 0xD0A8FA, 0xF6E8FF},
                         .shine = 0.6f,
                         .polish = 34,
                         .glow = 0x5A3AC0}},
        {"sapphire", {.ramp = {0x0A1240, 0x18307E, 0x2C5FC0, 0x4F95EC, 0x9AD0FF, 0xEFFAFF},
                         .shine = 0.6f,
                         .polish = 34,
                         .glow = 0x2A60D0}},
        {"amber", {.ramp = {0x351005, 0x7E2E08, 0xCC5F0E, 0xF59A2A, 0xFFCF66, 0xFFF6C8},
                      .shine = 0.6f,
                      .polish = 34,
                      .glow = 0xC05A10}},
        {"pearl", {.ramp = {0x2E2458, 0x574894, 0x8476C0, 0xA99CDC, 0xC8BDF2, 0xF4EEFF},
                      .shine = 0.4f,
                      .polish = 30,
                      .glow = 0x5A4AA8}},
        {"stone", {.ramp = {0x16122A, 0x332D4C, 0x585070, 0x837A97, 0xB3AABF, 0xE5DEE6},
                      .shine = 0.1f,
                      .polish = 8,
                      .grain = 0.10f,
                      .glow = 0x3A3A6A}},
        {"bone", {.ramp = {0x3A2A2E, 0x7A6258, 0xB59D84, 0xDFCBA8, 0xF5EBD0, 0xFFFFF5},
                     .shine = 0.15f,
                     .polish = 10,
                     .grain = 0.04f,
                     .glow = 0x5A3A4A}},
        {"wood", {.ramp = {0x1E0E0C, 0x45231A, 0x72402A, 0xA0683E, 0xCB965C, 0xEEC68C},
                     .shine = 0.15f,
                     .polish = 10,
                     .grain = 0.09f,
                     .glow = 0x3A1E30}},
        {"night", {.ramp = {0x0D0820, 0x1C1338, 0x2C2052, 0x43336F, 0x65529A, 0xA896D6},
                      .shine = 0.25f,
                      .polish = 18,
                      .grain = 0.02f,
                      .glow = 0x38308A}},
        {"cream", {.ramp = {0xA8621C, 0xE0A658, 0xFBE3AE, 0xFFF8E4, 0xFFFFFF, 0xFFFFFF}, .shine = 0.3f, .polish = 20}},
        {"white", {.ramp = {0x9A93B0, 0xC9C4D8, 0xECE9F2, 0xFFFFFF, 0xFFFFFF}, .shine = 0.2f, .polish = 20}},
    };
    const auto found = ALL.find(name);
    if (found == ALL.end())
        throw std::runtime_error("There is no material '" + name + "'");
    return found->second;
}

Picture relief(const Mask& shape, const Material& material, float edge, float steepness) {
    const int width = shape.width();
    const int height = shape.height();
    Mask heights = shape.depth();
    int top = height;
    int bottom = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float t = std::min(heights.at(x, y) / edge, 1.0f);
            heights.at(x, y) = edge * steepness * std::sqrt(t * (2 - t));
            if (t > 0) {
                top = std::min(top, y);
                bottom = std::max(bottom, y);
            }
        }
    heights = heights.blurred(std::max(1.0f, edge * 0.18f));

    Picture result(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float cover = shape.at(x, y);
            if (cover <= 0)
                continue;
            const Direction normal = Direction{(heights.near(x - 1, y) - heights.near(x + 1, y)) / 2,
                (heights.near(x, y - 1) - heights.near(x, y + 1)) / 2, 1}
                                         .whole();
            const float down = float(y - top) / float(std::max(1, bottom - top));
            float light = 0.12f + 0.80f * std::max(0.0f, normal.dot(LAMP)) + 0.16f * (0.5f - down);
            light += material.mirror * std::sin((normal.y * 2.2f + down * 1.1f) * 5);
            light += material.grain * (clouds(float(x) / 5, float(y) / 5, 3) - 0.5f) * 2;
            Colour colour = material.ramp.at(light);

            const float highlight =
                material.shine * std::pow(std::max(0.0f, normal.dot(BETWEEN_LAMP_AND_EYE)), material.polish * 2);
            const float fromBelow = smooth(0.25f, 0.95f, -normal.dot(LAMP) + 0.45f) * 0.7f;
            const Colour lamp = rgb(LAMP_COLOUR) * highlight;
            const Colour glow = rgb(material.glow) * (material.glow ? fromBelow : 0.0f);
            colour = {std::min(1.0f, colour.r + lamp.r + glow.r * 0.5f),
                std::min(1.0f, colour.g + lamp.g + glow.g * 0.5f), std::min(1.0f, colour.b + lamp.b + glow.b * 0.5f),
                1};
            result.at(x, y) = colour * cover;
        }
    return result;
}

Picture filled(const Mask& shape, Colour colour) {
    Picture result(shape.width(), shape.height());
    for (int y = 0; y < shape.height(); ++y)
        for (int x = 0; x < shape.width(); ++x)
            result.at(x, y) = colour * shape.at(x, y);
    return result;
}

Picture filled(const Mask& shape, const Ramp& fromTop) {
    Picture result(shape.width(), shape.height());
    int top = shape.height();
    int bottom = 0;
    for (int y = 0; y < shape.height(); ++y)
        for (int x = 0; x < shape.width(); ++x)
            if (shape.at(x, y) > 0.5f) {
                top = std::min(top, y);
                bottom = std::max(bottom, y);
            }
    for (int y = 0; y < shape.height(); ++y) {
        const Colour colour = fromTop.at(float(y - top) / float(std::max(1, bottom - top)));
        for (int x = 0; x < shape.width(); ++x)
            result.at(x, y) = colour * shape.at(x, y);
    }
    return result;
}

Picture shadow(const Mask& shape, float softness, float down, float strength, uint32_t colour) {
    return filled(shape.moved(0, int(std::lround(down))).blurred(softness) * strength, rgb(colour));
}

} // namespace sandbox::content
