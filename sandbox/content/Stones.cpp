// The stones of the field and what lies around them. They are seen more than anything else in the game, thirty-six at a
// time: each kind has an outline of its own, so that one tells them apart without their colours too.

#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Lettering.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <array>
#include <cmath>
#include <stdexcept>

namespace sandbox::content {

namespace {

using std::numbers::pi;

/// In a square from -1 to 1.
void outline(cairo_t* cairo, const std::string& shape) {
    const auto polygon = [&](std::initializer_list<std::pair<double, double>> corners) {
        for (const auto& [x, y] : corners)
            cairo_line_to(cairo, x, y);
        cairo_close_path(cairo);
    };
    if (shape == "drop") {
        cairo_move_to(cairo, 0, -0.98);
        cairo_curve_to(cairo, 0.22, -0.52, 0.76, -0.16, 0.76, 0.32);
        cairo_curve_to(cairo, 0.76, 0.72, 0.42, 0.94, 0, 0.94);
        cairo_curve_to(cairo, -0.42, 0.94, -0.76, 0.72, -0.76, 0.32);
        cairo_curve_to(cairo, -0.76, -0.16, -0.22, -0.52, 0, -0.98);
        cairo_close_path(cairo);
    } else if (shape == "flame") {
        cairo_move_to(cairo, 0.06, -0.98);
        cairo_curve_to(cairo, 0.12, -0.60, 0.42, -0.48, 0.50, -0.22);
        cairo_curve_to(cairo, 0.60, -0.28, 0.62, -0.40, 0.62, -0.52);
        cairo_curve_to(cairo, 0.86, -0.20, 0.90, 0.10, 0.84, 0.36);
        cairo_curve_to(cairo, 0.74, 0.76, 0.40, 0.94, 0, 0.94);
        cairo_curve_to(cairo, -0.42, 0.94, -0.78, 0.72, -0.84, 0.32);
        cairo_curve_to(cairo, -0.88, 0.04, -0.78, -0.22, -0.60, -0.44);
        cairo_curve_to(cairo, -0.56, -0.28, -0.50, -0.20, -0.40, -0.16);
        cairo_curve_to(cairo, -0.40, -0.52, -0.20, -0.80, 0.06, -0.98);
        cairo_close_path(cairo);
    } else if (shape == "shield") {
        cairo_move_to(cairo, 0, -0.92);
        cairo_curve_to(cairo, 0.28, -0.74, 0.54, -0.72, 0.80, -0.74);
        cairo_curve_to(cairo, 0.90, 0.06, 0.62, 0.66, 0, 0.98);
        cairo_curve_to(cairo, -0.62, 0.66, -0.90, 0.06, -0.80, -0.74);
        cairo_curve_to(cairo, -0.54, -0.72, -0.28, -0.74, 0, -0.92);
        cairo_close_path(cairo);
    } else if (shape == "heart") {
        cairo_move_to(cairo, 0, 0.94);
        cairo_curve_to(cairo, -0.34, 0.60, -0.94, 0.32, -0.94, -0.28);
        cairo_curve_to(cairo, -0.94, -0.66, -0.68, -0.86, -0.42, -0.86);
        cairo_curve_to(cairo, -0.22, -0.86, -0.08, -0.74, 0, -0.56);
        cairo_curve_to(cairo, 0.08, -0.74, 0.22, -0.86, 0.42, -0.86);
        cairo_curve_to(cairo, 0.68, -0.86, 0.94, -0.66, 0.94, -0.28);
        cairo_curve_to(cairo, 0.94, 0.32, 0.34, 0.60, 0, 0.94);
        cairo_close_path(cairo);
    } else if (shape == "diamond") {
        polygon({{0, -1}, {0.92, 0}, {0, 1}, {-0.92, 0}});
    } else if (shape == "star") {
        for (int i = 0; i < 16; ++i) {
            const double reach = i % 2 ? 0.72 : i % 4 ? 0.86 : 1.0;
            cairo_line_to(cairo, reach * std::sin(pi * i / 8), -reach * std::cos(pi * i / 8));
        }
        cairo_close_path(cairo);
    } else {
        throw std::runtime_error("There is no stone '" + shape + "'");
    }
}

/// stone SIZE MATERIAL SHAPE [ICON]: a jewel of the field. Its edge is cut in many small faces, each of which catches
/// the lamp or doesn't; through its middle one looks into the depth, where the light gathers on the far side.
Picture stone(const Words& words) {
    const int size = words.number(0) * FINE;
    const Material& material = Material::named(words.text(1));
    const std::string shape = words.text(2);
    const float unit = float(size) / 98;
    const double middle = size / 2.0;
    const auto body = [&](double radius, double round) {
        return Mask::drawn(size, size, [&](cairo_t* cairo) {
            cairo_translate(cairo, middle, middle * 0.985);
            cairo_scale(cairo, radius, radius);
            outline(cairo, shape);
            cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
            cairo_set_line_width(cairo, round);
            cairo_fill_preserve(cairo);
            cairo_stroke(cairo);
        });
    };
    const double radius = size * 0.44;
    const Mask whole = body(radius, 0.10);
    const Mask depth = whole.depth();
    const float bevel = 12 * unit;
    const Mask smoothDepth = depth.blurred(1.2f * unit);

    Picture cuts(size, size);
    constexpr float FACES = 20;
    constexpr float FAR_FACES = 11;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float cover = whole.at(x, y);
            if (cover <= 0)
                continue;
            // Away from the middle of the stone, one direction for each face.
            const float dx = smoothDepth.near(x - 2, y) - smoothDepth.near(x + 2, y);
            const float dy = smoothDepth.near(x, y - 2) - smoothDepth.near(x, y + 2);
            const float place = std::atan2(dy, dx) / float(2 * pi) * FACES;
            const float angle = (std::floor(place) + 0.5f) / FACES * float(2 * pi);
            const float towardsLamp = std::cos(angle) * -0.47f + std::sin(angle) * -0.88f;
            const float sparkle = 0.16f * (chance(int(std::floor(place)) + 64, int(FACES), 5) - 0.5f);
            const float edge = 0.46f + 0.44f * towardsLamp + sparkle;
            // Through the table one sees the cuts of the far side, lit by what has fallen through.
            const float fx = (float(x) - float(middle)) / float(radius);
            const float fy = (float(y) - float(middle)) / float(radius) - 0.08f;
            const float fromLamp = fx * 0.47f + fy * 0.88f;
            const float farPlace = std::atan2(fy, fx) / float(2 * pi) * FAR_FACES + 0.5f;
            const float farFace = chance(int(std::floor(farPlace)) + 32, int(FAR_FACES), 9) - 0.5f;
            const float inside = 0.47f + 0.24f * fromLamp + 0.15f * smooth(0.1f, -0.7f, fromLamp) + 0.17f * farFace;
            const float there = smooth(bevel - 0.8f * unit, bevel + 0.8f * unit, depth.at(x, y));
            cuts.at(x, y) = mix(material.ramp.at(edge), material.ramp.at(inside), there) * cover;
        }

    Picture picture(size, size);
    picture.draw(shadow(whole, 3.2f * unit, 3.5f * unit, 0.75f));
    picture.draw(filled(whole.grown(1.7f * unit), rgb(0x150A22)));
    picture.draw(cuts);
    // The line where the cut edge meets the table, and a fine one around everything.
    const Mask table = whole.grown(-bevel);
    picture.shine(filled(table.grown(0.5f * unit).without(table.grown(-0.7f * unit)), rgb(0xFFFFFF)), 0, 0, 0.35f);
    picture.shine(filled(whole.without(whole.grown(-1.1f * unit)), rgb(0xFFF3D6)), 0, 0, 0.28f);

    if (const std::string icon = words.text(3, ""); !icon.empty()) {
        const int iconSize = int(size * 0.52);
        const Mask sign = Icons::shape(icon, iconSize, (size - iconSize) / 2).grown(0.7f * unit);
        picture.draw(shadow(sign, 1.6f * unit, 1.4f * unit, 0.7f));
        picture.draw(filled(sign.grown(1.2f * unit), rgb(0x1A0A26, 0.6f)));
        picture.draw(relief(sign, Material::named("cream"), 3 * unit));
    }
    // The lamp itself: a window on the upper left of the table.
    const Mask window = Mask::drawn(size, size, [&](cairo_t* cairo) {
        cairo_translate(cairo, middle - radius * 0.30, middle - radius * 0.36);
        cairo_rotate(cairo, -0.62);
        cairo_scale(cairo, 1, 0.42);
        cairo_arc(cairo, 0, 0, radius * 0.22, 0, 2 * pi);
        cairo_fill(cairo);
    });
    picture.shine(filled(window.blurred(1.6f * unit) * whole, rgb(0xFFFFFF)), 0, 0, 0.85f);
    return fine(picture);
}

/// board SIZE CELL: what the stones lie on: dark velvet in a golden frame, with a hollow for each of them.
Picture board(const Words& words) {
    const int size = words.number(0);
    const int cell = words.number(1);
    const int cells = size / cell;
    const double inset = (size - cells * cell) / 2.0;
    const double margin = inset * 0.32;
    const Mask whole = rounded(size, size, margin, inset * 0.9);
    const Mask inner = rounded(size, size, inset * 0.72, inset * 0.55);

    Picture picture(size, size);
    picture.draw(shadow(whole, float(margin) * 0.6f, float(margin) * 0.5f, 0.8f));
    picture.draw(relief(whole, Material::named("gold"), float(inset) * 0.2f));
    Picture ground(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const auto inCells = [&](int place) {
                return std::clamp((float(place) + 0.5f - float(inset)) / float(cell), 0.01f, float(cells) - 0.01f);
            };
            const float u = inCells(x);
            const float v = inCells(y);
            // The light falls from above; every other hollow is a little darker.
            const float down = v / float(cells);
            const bool isOdd = (int(std::floor(u)) + int(std::floor(v))) % 2 != 0;
            Colour colour = mix(rgb(0x2B2058), rgb(0x181036), smooth(0, 1, down));
            colour = colour.lit(isOdd ? 0.78f : 1.08f);
            const float inU = u - std::floor(u) - 0.5f;
            const float inV = v - std::floor(v) - 0.5f;
            const float away = std::max(std::abs(inU), std::abs(inV));
            colour = colour.lit(1 - 0.22f * smooth(0.30f, 0.5f, away) + 0.10f * smooth(0.38f, 0.5f, inV));
            ground.at(x, y) = colour * inner.at(x, y);
        }
    picture.draw(filled(inner.grown(1.2f), rgb(0x120A24)));
    picture.draw(ground);
    // The frame throws its shadow on the velvet.
    const Mask edge = inner.without(inner.moved(0, 7).blurred(6) * inner);
    picture.draw(filled(edge * 0.55f, rgb(0x0B0616)));
    return picture;
}

/// shade SIZE: lies over the field while another one moves.
Picture shade(const Words& words) {
    const int size = words.number(0);
    return filled(rounded(size, size, 2, 10), rgb(0x0D0820, 0.30f));
}

/// selector SIZE: a ring of light with eight sparks, to turn under the chosen stone.
Picture selector(const Words& words) {
    const int size = words.number(0) * FINE;
    const float middle = float(size) / 2;
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float dx = (float(x) + 0.5f - middle) / middle;
            const float dy = (float(y) + 0.5f - middle) / middle;
            const float away = std::hypot(dx, dy);
            const float around = std::atan2(dy, dx) / float(2 * pi) * 8;
            const float ray = std::pow(1 - 2 * std::abs(around - std::round(around)), 3.0f);
            const float ring = smooth(0.10f, 0.02f, std::abs(away - 0.80f));
            const float glow = smooth(1.0f, 0.35f, away) * 0.55f;
            const float spark = ray * smooth(1.0f, 0.78f, away) * smooth(0.55f, 0.8f, away);
            const float light = std::min(1.0f, ring * 0.8f + spark);
            picture.at(x, y) = mix(rgb(0xFFB030) * glow, mix(rgb(0xFFC850), rgb(0xFFFBE8), spark), light);
        }
    return fine(picture);
}

/// beak WIDTH HEIGHT: points from a light box to whoever speaks on its left; its right side lies open.
Picture beak(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const auto triangle = [&](double inset) {
        return Mask::drawn(width, height, [&](cairo_t* cairo) {
            cairo_move_to(cairo, width, 2 * FINE + inset);
            cairo_line_to(cairo, 2 * FINE + inset * 1.4, height / 2.0);
            cairo_line_to(cairo, width, height - 2 * FINE - inset);
            cairo_close_path(cairo);
            cairo_fill(cairo);
        });
    };
    const Mask outer = triangle(0);
    const Mask inner = triangle(3.4 * FINE);
    Picture picture(width, height);
    picture.draw(filled(outer, rgb(0x12081C)));
    picture.draw(relief(triangle(0.8 * FINE).without(inner), Material::named("gold"), 1.6f * FINE));
    picture.draw(filled(inner, rgb(0xF1E2C3)));
    return fine(picture);
}

/// lesson WIDTH HEIGHT "TITLE" "LINE"...: what the stones of the field do, a line for each in their order; further
/// lines stand below.
Picture lesson(const Words& words) {
    static const std::array<std::vector<std::string>, 5> STONES{{{"98", "sapphire", "drop"}, {"98", "amber", "flame"},
        {"98", "turquoise", "shield"}, {"98", "ruby", "diamond", "crossed-swords"}, {"98", "emerald", "heart"}}};
    constexpr int MARGIN = 70, ROW = 108, STONE_GAP = 4, TITLE = 54, LINE = 34;
    const int width = words.number(0);
    const int height = words.number(1);
    const auto write = [&](Picture& picture, const std::string& text, int size, int x, int y, const char* material) {
        const int space = int(Lettering::width(text, size * FINE)) + size;
        const Mask letters = Lettering::shape(text, space, size * FINE * 2, size * FINE);
        picture.draw(fine(relief(letters, Material::named(material), float(size) * 0.05f)), x, y - size);
        return space / FINE;
    };
    const auto& frame = allRecipes().at("frame").paint;
    Picture picture = frame(Words({std::to_string(width), std::to_string(height), "40", "window", "8", "ornate"}));

    const std::string& title = words.text(2);
    const int titleWidth = int(Lettering::width(title, TITLE));
    write(picture, title, TITLE, (width - titleWidth) / 2, MARGIN + TITLE / 2, "gold");
    int y = MARGIN + TITLE + 66;
    for (size_t i = 0; !words.text(3 + i, "").empty(); ++i, y += ROW) {
        int x = MARGIN;
        if (i < STONES.size()) {
            const Picture one = stone(Words(STONES[i]));
            for (int k = 0; k < 3; ++k, x += one.width() + STONE_GAP)
                picture.draw(one, x, y - one.height() / 2);
            x += MARGIN / 2;
        }
        write(picture, words.text(3 + i), LINE, x, y, i < STONES.size() ? "cream" : "gold");
    }
    return picture;
}

} // namespace

void addStones(Recipes& recipes) {
    recipes["stone"] = {stone};
    recipes["board"] = {board};
    recipes["shade"] = {shade};
    recipes["selector"] = {selector};
    recipes["beak"] = {beak};
    recipes["lesson"] = {lesson};
}

} // namespace sandbox::content
