// Runes, and where they lie.

#include "sandbox/content/Runes.h"

#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>

namespace sandbox::content {

namespace {

/// A stone with six corners that stands on its tip, so far from the edges of its picture.
Mask hexagon(int width, int height, double inset, double roundness) {
    return Mask::drawn(width, height, [=](cairo_t* cairo) {
        const double left = inset + roundness, right = width - left, top = left, bottom = height - left;
        const double middle = width / 2.0, slope = (bottom - top) / 4;
        cairo_move_to(cairo, middle, top);
        for (const auto& [x, y] : {std::pair(right, top + slope), {right, bottom - slope}, {middle, bottom},
                 {left, bottom - slope}, {left, top + slope}})
            cairo_line_to(cairo, x, y);
        cairo_close_path(cairo);
        cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
        cairo_set_line_width(cairo, 2 * roundness);
        cairo_fill_preserve(cairo);
        cairo_stroke(cairo);
    });
}

/// runeslot WIDTH HEIGHT COLOUR [GLOW]: a hollow in the shape of a rune with a golden rim.
Picture runeSlot(const Words& words) {
    const int width = words.number(0) * FINE, height = words.number(1) * FINE;
    const Mask outer = hexagon(width, height, 6 * FINE, 8 * FINE);
    const Mask inner = hexagon(width, height, 10 * FINE, 6 * FINE);
    Picture picture(width, height);
    if (words.text(3, "").empty())
        picture.draw(shadow(outer, 4.0f * FINE, 2.0f * FINE, 0.7f));
    else
        picture.draw(filled(outer.blurred(4.0f * FINE) * 1.4f, rgb(words.colour(3))));
    picture.draw(filled(outer.grown(float(FINE) * 0.6f), rgb(0x12081C)));
    picture.draw(relief(outer.without(inner), Material::named("gold"), 1.9f * FINE, 1.2f));
    const Colour ground = rgb(words.colour(2));
    const Mask fallen = inner.without(inner.moved(0, 7 * FINE)).blurred(4.0f * FINE);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (const float cover = inner.at(x, y); cover > 0) {
                const float light = 0.75f + 0.5f * float(y) / float(height) - 0.6f * fallen.at(x, y);
                picture.at(x, y) = (ground.lit(light) * cover).over(picture.at(x, y));
            }
    return fine(picture);
}

/// rune ICON SIZE COLOUR: a dark stone with a sign cut into it that shines from within.
Picture rune(const Words& words) {
    const int size = words.number(1) * FINE;
    const float unit = float(size) / 160;
    const int width = int(size * 0.9);
    const uint32_t colour = words.colour(2);
    const Mask stone = hexagon(width, size, 5 * unit, 9 * unit);
    const Mask face = hexagon(width, size, 17 * unit, 6 * unit);
    const int iconSize = int(size * 0.5);
    Mask sign(width, size);
    const Mask icon = Icons::shape(words.text(0), iconSize);
    for (int y = 0; y < iconSize; ++y)
        for (int x = 0; x < iconSize; ++x)
            sign.at(x + (width - iconSize) / 2, y + (size - iconSize) / 2) = icon.at(x, y);

    Picture picture(width, size);
    picture.draw(shadow(stone, 5 * unit, 5 * unit, 0.8f));
    picture.draw(filled(stone.grown(1.5f * unit), rgb(0x120A1E)));
    picture.draw(relief(stone, Material::named("stone"), 11 * unit, 0.9f));
    picture.draw(relief(face, Material::named("night"), 5 * unit, 0.5f));
    picture.shine(filled(face.blurred(8 * unit) * face, rgb(colour)), 0, 0, 0.22f);
    picture.draw(filled(face.without(face.grown(-1.6f * unit)), rgb(colour)), 0, 0, 0.75f);
    // The sign is a groove: dark at its edge, light flows in it and spills over.
    picture.shine(filled(sign.blurred(7 * unit) * 1.5f, rgb(colour)), 0, 0, 0.9f);
    picture.draw(filled(sign.grown(1.6f * unit), rgb(0x120A1E, 0.85f)));
    picture.draw(filled(sign, mix(rgb(colour), rgb(0xFFFFFF), 0.25f)));
    picture.draw(filled(sign.grown(-2.2f * unit).blurred(1.6f * unit), rgb(0xFFFFFF)), 0, 0, 0.75f);
    return fine(picture);
}

/// sigils SIZE COLOUR ICON...: a circle drawn on the air, with signs round it.
Picture sigils(const Words& words) {
    const int size = words.number(0) * FINE;
    const double middle = size / 2.0;
    const double unit = size / 700.0;
    const uint32_t colour = words.colour(1);
    Mask lines = Mask::drawn(size, size, [&](cairo_t* cairo) {
        using std::numbers::pi;
        const auto ring = [&](double radius, double width) {
            cairo_set_line_width(cairo, width * unit);
            cairo_arc(cairo, middle, middle, radius * unit, 0, 2 * pi);
            cairo_stroke(cairo);
        };
        for (const auto& [radius, width] : {std::pair(342.0, 3.0), {334.0, 1.2}, {272.0, 1.4}, {264.0, 3.0}})
            ring(radius, width);
        for (int i = 0; i < 72; ++i) {
            const double angle = i * pi / 36, length = i % 6 == 0 ? 14 : 7;
            cairo_set_line_width(cairo, (i % 6 == 0 ? 2.4 : 1.4) * unit);
            cairo_move_to(cairo, middle + std::cos(angle) * 264 * unit, middle + std::sin(angle) * 264 * unit);
            cairo_line_to(cairo, middle + std::cos(angle) * (264 - length) * unit,
                middle + std::sin(angle) * (264 - length) * unit);
            cairo_stroke(cairo);
        }
        for (const double turn : {0.0, pi / 4}) { // Two squares within the inner ring.
            cairo_set_line_width(cairo, 1.6 * unit);
            for (int corner = 0; corner < 4; ++corner)
                cairo_line_to(cairo, middle + std::cos(turn + corner * pi / 2) * 262 * unit,
                    middle + std::sin(turn + corner * pi / 2) * 262 * unit);
            cairo_close_path(cairo);
            cairo_stroke(cairo);
        }
    });
    const int signs = 12, iconSize = int(44 * unit);
    for (int i = 0; i < signs; ++i) {
        const std::string icon = words.text(2 + size_t(i) % 6);
        const double angle = (i + 0.5) * 2 * std::numbers::pi / signs;
        const Mask shape = Icons::shape(icon, iconSize);
        const int left = int(middle + std::cos(angle) * 303 * unit) - iconSize / 2;
        const int top = int(middle + std::sin(angle) * 303 * unit) - iconSize / 2;
        for (int y = 0; y < iconSize; ++y)
            for (int x = 0; x < iconSize; ++x)
                lines.at(left + x, top + y) = std::max(lines.at(left + x, top + y), shape.at(x, y));
    }
    Picture picture(size, size);
    picture.draw(
        filled(disc(size, size, middle, middle, 250 * unit).blurred(float(60 * unit)), rgb(0x150B2C)), 0, 0, 0.6f);
    picture.shine(filled(lines.blurred(float(5 * unit)) * 1.6f, rgb(colour)), 0, 0, 0.7f);
    picture.draw(filled(lines, mix(rgb(colour), rgb(0xFFFFFF), 0.35f)), 0, 0, 0.75f);
    return fine(picture);
}

/// medallion SIZE: a large one for a rune, with a channel round it and two sockets at its shoulders.
Picture medallion(const Words& words) {
    const int size = words.number(0) * FINE;
    const double middle = size / 2.0;
    const double unit = size / 420.0;
    const auto round = [&](double radius) { return disc(size, size, middle, middle, radius * unit); };
    const Mask outer = round(188), channel = round(178).without(round(152)), inner = round(143);
    const Material gold = Material::named("gold");
    Picture picture(size, size);
    picture.draw(shadow(outer, float(14 * unit), float(9 * unit), 0.8f));
    picture.draw(filled(outer.grown(float(2 * unit)), rgb(0x12081C)));
    picture.draw(relief(outer, gold, float(7 * unit)));
    picture.draw(filled(channel, Ramp{0x0E0820, 0x2A1C50}));
    picture.draw(shadow(round(152).without(inner), float(3 * unit), float(2 * unit), 0.6f));
    picture.draw(relief(round(152).without(inner), gold, float(4 * unit)));
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            if (const float cover = inner.at(x, y); cover > 0) {
                const float dx = float((x - middle) / unit), dy = float((y - middle) / unit);
                const float away = std::hypot(dx, dy) / 143;
                const float veil = clouds(dx / 60 + 9, dy / 60 + 9, 4, 11) - 0.5f;
                const float light = std::clamp(1 - away + 0.35f * veil, 0.0f, 1.0f);
                picture.at(x, y) = (mix(rgb(0x150B2C), rgb(0x5A46A8), light) * cover).over(picture.at(x, y));
            }
    for (const double side : {-1.0, 1.0}) {
        const double x = middle + side * 133 * unit, y = middle - 133 * unit;
        const Mask rim = disc(size, size, x, y, 45 * unit), hollow = disc(size, size, x, y, 37 * unit);
        picture.draw(shadow(rim, float(6 * unit), float(4 * unit), 0.8f));
        picture.draw(filled(rim.grown(float(1.5 * unit)), rgb(0x12081C)));
        picture.draw(relief(rim, gold, float(4.5 * unit)));
        picture.draw(filled(hollow, Ramp{0x150C2C, 0x35245F}));
    }
    return fine(picture);
}

/// levelring SIZE COLOUR: the light that fills the channel of a medallion of that size.
Picture levelRing(const Words& words) {
    const int size = words.number(0) * FINE;
    const double middle = size / 2.0;
    const double unit = size / 420.0;
    const Mask ring =
        disc(size, size, middle, middle, 174 * unit).without(disc(size, size, middle, middle, 156 * unit));
    Picture picture(size, size);
    picture.draw(filled(ring.blurred(float(3 * unit)), rgb(words.colour(1))), 0, 0, 0.8f);
    picture.draw(filled(ring, rgb(words.colour(1))));
    picture.draw(filled(ring.grown(float(-5 * unit)).blurred(float(2 * unit)), rgb(0xFFFFFF)), 0, 0, 0.75f);
    return fine(picture);
}

/// veil WIDTH HEIGHT COLOUR PERCENT: a ground for words between two golden lines, which ends in nothing at both sides.
/// It can be stretched in its middle.
Picture veil(const Words& words) {
    const int width = words.number(0), height = words.number(1);
    const int top = height / 8, bottom = height - top, line = 2;
    Picture picture(width, height);
    for (int y = top; y < bottom; ++y)
        for (int x = 0; x < width; ++x) {
            const float there = smooth(0, 0.9f, 1 - std::abs(2 * (float(x) + 0.5f) / float(width) - 1));
            const bool isLine = y < top + line || y >= bottom - line;
            const Colour ground = rgb(words.colour(2)) * (float(words.number(3)) / 100);
            picture.at(x, y) = (isLine ? rgb(y < height / 2 ? 0xF6CE62 : 0xB8701D) : ground) * there;
        }
    return picture;
}

} // namespace

void addRunes(Recipes& recipes) {
    recipes["levelring"] = {levelRing};
    recipes["medallion"] = {medallion};
    recipes["rune"] = {rune};
    recipes["runeslot"] = {runeSlot};
    recipes["sigils"] = {sigils};
    recipes["veil"] = {veil};
}

} // namespace sandbox::content
