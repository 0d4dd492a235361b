/*
 * Computes the gallery's textures and bitmap fonts in memory. The shapes are functions that give a
 * colour for a place between 0 and 1; `paint` samples them into a premultiplied bitmap and turns
 * that into a texture. The fonts take another way: `makeFont` packs glyphs of a vector font into
 * one page and describes them in XML for `BitmapFont`. `addText` asks for the font "white", so
 * `registerFonts` has to run before it.
 */
#include "Materials.h"

#include "display/BitmapFont.h"
#include "display/VectorFont.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace gallery {

using namespace display;

namespace {

// Channels run from 0 to 1, and colour isn't multiplied by alpha; `paint` does that while it sums.
struct Color {
    double r = 0, g = 0, b = 0, a = 1;

    static Color of(uint32_t rgb) {
        return {double(rgb >> 16 & 0xFF) / 255, double(rgb >> 8 & 0xFF) / 255, double(rgb & 0xFF) / 255, 1};
    }
    // Darkens or lightens only: alpha stays, so `base * 0.35` is as opaque as `base`.
    Color operator*(double k) const { return {r * k, g * k, b * k, a}; }
    Color mixed(const Color& other, double share) const {
        const auto mix = [&](double from, double to) { return from + (to - from) * share; };
        return {mix(r, other.r), mix(g, other.g), mix(b, other.b), mix(a, other.a)};
    }
};

// Each pixel is the mean of several places in it, for smooth edges. Places run from 0 to 1.
TexturePtr paint(int width, int height, const std::function<Color(double x, double y)>& colorAt,
    TextureStorage::Options options = {}) {
    // Sixteen places per pixel, in a grid of four by four. Their offsets are 0.125, 0.375, 0.625
    // and 0.875 of a pixel each way, so none falls on its border.
    constexpr int SAMPLES = 4;
    platform::Bitmap bitmap(width, height);
    bitmap.isPremultiplied = true;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Color sum{0, 0, 0, 0};
            for (int i = 0; i < SAMPLES * SAMPLES; ++i) {
                const Color c =
                    colorAt((x + (i % SAMPLES + 0.5) / SAMPLES) / width, (y + (i / SAMPLES + 0.5) / SAMPLES) / height);
                // Colour is weighted by alpha, so places outside a shape don't darken its edge. If
                // 8 of 16 places are white and 8 are NOTHING, each channel sums to 8, and the
                // pixel becomes 128 in all four: half-transparent white.
                sum = {sum.r + c.r * c.a, sum.g + c.g * c.a, sum.b + c.b * c.a, sum.a + c.a};
            }
            const auto byte = [](double value) {
                return uint8_t(std::clamp(value / (SAMPLES * SAMPLES), 0.0, 1.0) * 255 + 0.5);
            };
            uint8_t* pixel = bitmap.at(x, y);
            pixel[0] = byte(sum.r), pixel[1] = byte(sum.g), pixel[2] = byte(sum.b), pixel[3] = byte(sum.a);
        }
    return Texture::fromBitmap(std::move(bitmap), options);
}

const Color NOTHING{0, 0, 0, 0};

// `colorAt` gets the height within the line, 0 at its top and 1 at its bottom. If no source font
// is found, nothing is registered under `name`.
void makeFont(const std::string& name, int size, const std::function<Color(double down)>& colorAt) {
    auto* source = VectorFont::find("");
    if (!source)
        return;
    platform::Bitmap page(1024, 512);
    std::string description = "<font name=\"" + name + "\" size=\"" + std::to_string(size) + "\" lineHeight=\"" +
                              std::to_string(source->lineHeight() * size) + "\" base=\"" +
                              std::to_string(source->ascent() * size) + "\">";
    // Glyphs fill the page in rows, each as high as its highest glyph. The free pixel before and
    // between them keeps smooth sampling at a glyph's edge from reaching its neighbour.
    int x = 1, y = 1, rowHeight = 0;
    const auto add = [&](char32_t code) {
        const auto& glyph = source->glyph(code, size, 0, true);
        if (x + glyph.width + 1 > page.width)
            x = 1, y += rowHeight + 1, rowHeight = 0;
        // `glyph.top` counts upwards from the baseline, the font's offset downwards from the top
        // of the line. With the baseline at 40 and a glyph that rises 30 above it, the glyph
        // begins 10 pixels down.
        const double top = source->ascent() * size - glyph.top;
        for (int row = 0; row < glyph.height; ++row)
            for (int column = 0; column < glyph.width; ++column) {
                // Measured against the whole line, not the glyph, so a gradient lies at the same
                // height in a comma as in a capital.
                const Color c = colorAt((top + row) / (source->lineHeight() * size));
                uint8_t* pixel = page.at(x + column, y + row);
                pixel[0] = uint8_t(c.r * 255), pixel[1] = uint8_t(c.g * 255), pixel[2] = uint8_t(c.b * 255);
                // Coverage goes into alpha alone and the colour stays at full strength, unlike in
                // the premultiplied bitmaps of `paint`.
                pixel[3] = glyph.coverage[size_t(row * glyph.width + column)];
            }
        const auto attribute = [](const char* key, double value) {
            return " " + std::string(key) + "=\"" + std::to_string(value) + "\"";
        };
        // The advance gets a little extra room that grows with the size: 2 pixels at 48.
        description += "<glyph code=\"" + std::to_string(uint32_t(code)) + "\"" + attribute("x", x) +
                       attribute("y", y) + attribute("width", glyph.width) + attribute("height", glyph.height) +
                       attribute("offsetX", glyph.left) + attribute("offsetY", top) +
                       attribute("advance", source->advance(code) * size + size / 24.0) + "/>";
        x += glyph.width + 1;
        rowHeight = std::max(rowHeight, glyph.height);
    };
    for (char32_t code = U' '; code <= U'~'; ++code)
        add(code);
    // The Russian capitals and small letters from А to я. Ё and ё lie outside this range and
    // follow with the signs below.
    for (char32_t code = U'\u0410'; code <= U'\u044F'; ++code)
        add(code);
    // Looping over a string literal also meets its closing zero, which the test skips.
    for (const char32_t code : U"\u0401\u0451\u2116\u00AB\u00BB\u2014\u00D7")
        if (code)
            add(code);
    BitmapFont::registerFont(Texture::fromBitmap(std::move(page), {.hasMipMaps = true}), description + "</font>");
}

} // namespace

// An octagon with a dark rim, eight facets of one shade each and a flat table in the middle.
TexturePtr gem(int size, uint32_t rgb) {
    const Color base = Color::of(rgb);
    return paint(size, size, [=](double x, double y) {
        const double dx = x - 0.5, dy = y - 0.5;
        const double angle = std::atan2(dy, dx);
        constexpr double SIDE = 2 * 3.14159265358979 / 8;
        // The nearest of the directions 45 degrees apart: 100 degrees gives floor(2.72) = 2, the
        // facet round 90. Both -4 and 4 stand for the left side, and the sine below gives them the
        // same light.
        const double facet = std::floor(angle / SIDE + 0.5);
        // Projecting onto the facet's direction makes lines of equal distance straight, hence an
        // octagon instead of a circle. 1 is its outer edge, 0.46 of the size from the centre.
        const double distance = std::hypot(dx, dy) * std::cos(angle - facet * SIDE) / 0.46;
        if (distance > 1)
            return NOTHING;
        if (distance > 0.93)
            return base * 0.35;
        // Depends on the facet alone. As y grows downwards, the top one (-2) gets about 0.91 and
        // the bottom one (2) about 0.09, as if lit from above.
        const double light = 0.5 - 0.5 * std::sin(facet * SIDE + 0.6);
        return distance > 0.58 ? base.mixed({1, 1, 1}, light * 0.55) * (0.6 + 0.4 * light)
                               : base.mixed({1, 1, 1}, 0.25 + 0.35 * (0.5 - dy - dx));
    });
}

TexturePtr tile() {
    return paint(16, 16,
        [](double x, double y) {
            // The line runs along the left and upper edges only, one pixel wide; repeated tiles
            // then share single lines instead of showing double ones.
            return std::min(x, y) < 1.0 / 16 ? Color::of(0xBE9664)
                   : std::abs(x - y) < 0.1   ? Color::of(0x4C5870)
                                             : Color::of(0x3C4664);
        },
        {.isRepeated = true});
}

TexturePtr frame() {
    return paint(32, 32, [](double x, double y) {
        // Distances in pixels to the nearest sides fold the square onto one quarter, so all four
        // corners come out alike.
        const double edgeX = std::min(x, 1 - x) * 32, edgeY = std::min(y, 1 - y) * 32;
        const double edge = std::min(edgeX, edgeY);
        // Tested first, so that the dot lies on top of the bands. It reaches from 3.5 to 8.5
        // pixels and thus stays inside the corner slice of 10.
        if (std::hypot(edgeX - 6, edgeY - 6) < 2.5)
            return Color::of(0xFFE9A8);
        // Cuts the corner off outside a circle of radius 5, which rounds it.
        if (edgeX < 5 && edgeY < 5 && std::hypot(edgeX - 5, edgeY - 5) > 5)
            return NOTHING;
        return edge < 1   ? Color::of(0x3A2416)
               : edge < 3 ? Color::of(0xC9964B)
               : edge < 4 ? Color::of(0x3A2416)
                          : Color::of(0x57402E);
    });
}

TexturePtr pill() {
    return paint(40, 24, [](double x, double y) {
        // Distance beyond the middle 16 pixels. It is 0 for x from 12 to 28, where the bar is
        // straight, so stretching that slice leaves the round ends as they are.
        const double beyond = std::max(0.0, std::abs(x * 40 - 20) - 8);
        const double distance = std::hypot(beyond, y * 24 - 12);
        return distance > 12 ? NOTHING : distance > 10 ? Color::of(0x707070) : Color{1, 1, 1} * (1.0 - 0.35 * y);
    });
}

TexturePtr landscape(int width, int height) {
    return paint(width, height, [=](double x, double y) {
        // Measured in heights, so the sun stays round in any format. The tests go from front to
        // back, and the first that fits hides the rest: near hill, far hill, sun, sky.
        const double px = x * width / height;
        if (y > 0.72 + 0.08 * std::sin(px * 5))
            return Color::of(0x2F6B3A).mixed(Color::of(0x14361F), y);
        if (y > 0.6 + 0.1 * std::sin(px * 3 + 2))
            return Color::of(0x4E8A62);
        if (std::hypot(px - 0.45, y - 0.3) < 0.12)
            return Color::of(0xFFF2B0);
        // The far hill begins at 0.7 at the lowest, so the share stays below 1: 0.7 * 1.4 = 0.98.
        return Color::of(0x3D6FB6).mixed(Color::of(0xFFC98A), y * 1.4);
    });
}

void registerFonts() {
    makeFont("white", 32, [](double) { return Color{1, 1, 1}; });
    makeFont("gold", 48, [](double down) {
        // The light colour holds down to about 0.15 of the line, and the dark one is reached at
        // about 0.92.
        return Color::of(0xFFF6C8).mixed(Color::of(0xC07A1E), std::clamp(down * 1.3 - 0.2, 0.0, 1.0));
    });
}

std::shared_ptr<TextField> addText(
    Container& parent, const std::string& text, double x, double y, double size, uint32_t color) {
    // Created without a size; BOTH makes the field as large as its text. Callers that want a fixed
    // box must change the mode afterwards.
    const auto field = parent.add<TextField>(0, 0);
    field->setFontName("white");
    field->setFontSize(size);
    field->setColor(color);
    field->setAutoSize(TextAutoSize::BOTH);
    field->setText(text);
    field->setPosition(x, y);
    return field;
}

} // namespace gallery
