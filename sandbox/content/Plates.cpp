#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>
#include <stdexcept>

namespace sandbox::content {

namespace {

/// A thin golden line inside a frame that steps back from each corner, where a gem sits.
void addOrnament(Picture& picture, float inset, float step) {
    const int width = picture.width();
    const int height = picture.height();
    const double thin = 1.3 * FINE;
    const Mask line = hollowed(width, height, double(inset), double(step))
                          .without(hollowed(width, height, double(inset) + thin, double(step) + thin * 0.2));
    picture.draw(filled(line.moved(0, FINE), rgb(0x0E0718, 0.7f)));
    picture.draw(filled(line, Ramp{0xE3A233, 0xB8701D}), 0, 0, 0.85f);
    const double place = double(inset) + double(step) * 0.22;
    const double radius = double(step) * 0.44;
    for (const double x : {place, width - place})
        for (const double y : {place, height - place}) {
            const Mask mount = disc(width, height, x, y, radius);
            const Mask gem = disc(width, height, x, y, radius * 0.66);
            picture.draw(shadow(mount, float(radius) * 0.35f, float(radius) * 0.25f, 0.7f));
            picture.draw(relief(mount, Material::named("gold"), float(radius) * 0.4f));
            picture.draw(relief(gem, Material::named("turquoise"), float(radius) * 0.6f));
        }
}

/// With its middle row and column repeated. What is shaded from end to end would show steps where its sides are tiled.
Picture widened(const Picture& picture, int width, int height) {
    const auto source = [](int place, int from, int to) {
        return place < from / 2 ? place : std::max(from / 2, place - (to - from));
    };
    Picture wide(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            wide.at(x, y) = picture.at(source(x, picture.width(), width), source(y, picture.height(), height));
    return wide;
}

/// frame WIDTH HEIGHT RADIUS GROUND [MARGIN] [ornate]: a plate with a golden rim that can be cut into nine.
Picture frame(const Words& words) {
    static const std::map<std::string, std::pair<Ramp, float>> GROUNDS{
        {"window", {{0x2B1E4D, 0x2B1E4D}, 0.97f}},
        {"dark", {{0x140C2A, 0x140C2A}, 0.94f}},
        {"light", {{0xF1E2C3, 0xF1E2C3}, 1.0f}},
        {"gold", {{0x6B3F1C, 0x6B3F1C}, 0.97f}},
        {"blue", {{0x1B3A6B, 0x1B3A6B}, 0.96f}},
    };
    const float radius = float(words.number(2) * FINE);
    const auto ground = GROUNDS.find(words.text(3));
    if (ground == GROUNDS.end())
        throw std::runtime_error("there is no ground '" + words.text(3) + "'");
    const float margin = float(words.number(4, 8) * FINE);
    const float rimWidth = std::max(3.0f, radius * 0.16f);
    const int corner = int(margin + radius) + 4 * FINE;
    const int width = std::min(words.number(0) * FINE, 2 * corner);
    const int height = std::min(words.number(1) * FINE, 2 * corner);

    const Mask outer = rounded(width, height, margin, radius);
    const Mask inner = rounded(width, height, margin + rimWidth, radius - rimWidth);
    const Mask deep = inner.depth();
    Picture picture(width, height);
    picture.draw(shadow(outer, margin * 0.42f, margin * 0.22f, 0.7f));
    picture.draw(filled(outer.grown(float(FINE) * 0.75f), rgb(0x12081C)));
    picture.draw(relief(outer.without(inner), Material::named("gold"), rimWidth * 0.5f, 1.2f));

    // The ground lies deeper than the rim: its shadow falls along the upper edge, light gathers at the lower one.
    const Colour colour = ground->second.first.at(0);
    const float band = radius * 0.9f;
    Picture face(width, height);
    const Mask fallen = inner.without(inner.moved(0, int(rimWidth * 1.5f))).blurred(rimWidth * 0.9f);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float cover = inner.at(x, y) * ground->second.second;
            if (cover <= 0)
                continue;
            const float inside = smooth(0, band, deep.at(x, y));
            const float light = 0.72f + 0.28f * inside - 0.5f * fallen.at(x, y);
            face.at(x, y) = colour.lit(light) * cover;
        }
    picture.draw(face);
    picture.draw(filled(inner.without(inner.grown(-float(FINE))), rgb(0x0E0718, 0.8f)));
    if (words.text(5, "") == "ornate")
        addOrnament(picture, margin + rimWidth + 5.5f * FINE, radius * 0.5f);
    return fine(widened(picture, words.number(0) * FINE, words.number(1) * FINE));
}

/// plate WIDTH HEIGHT RADIUS COLOUR [PERCENT]: flat, for those who tint it.
Picture plate(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const Mask shape = rounded(width, height, 1, words.number(2) * FINE);
    return fine(filled(shape, rgb(words.colour(3)) * (float(words.number(4, 100)) / 100)));
}

/// place WIDTH HEIGHT RADIUS ICON [PERCENT]: an empty place, hollow and of thin glass, and faintly what belongs there.
Picture place(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const float radius = float(words.number(2) * FINE);
    const Mask glass = rounded(width, height, FINE, radius);
    const float rim = float(std::min(width, height)) / 80;
    const Mask inner = rounded(width, height, FINE + rim, radius - rim);
    const Mask fallen = inner.without(inner.moved(0, 8 * FINE)).blurred(6 * FINE) * inner;
    const int iconSize = std::min(width, height) / 2;
    const Mask icon = Icons::shape(words.text(3), iconSize, 0);
    const int x = (width - iconSize) / 2;
    const int y = (height - iconSize) / 2;
    Picture picture(width, height);
    picture.draw(filled(inner, rgb(0x1A1036) * 0.72f));
    picture.draw(filled(fallen, rgb(0x0A0418) * 0.5f));
    picture.draw(filled(icon, rgb(0x0A0418) * 0.4f), x, y - FINE);
    picture.draw(filled(icon, rgb(0xFFE9B0) * (float(words.number(4, 30)) / 100)), x, y);
    picture.draw(filled(glass.without(inner), rgb(0x3A2034)));
    picture.draw(relief(glass.without(inner), Material::named("gold"), rim / 2), 0, 0, 0.9f);
    return fine(picture);
}

/// field WIDTH HEIGHT RADIUS COLOUR [MARGIN]: a hollow to write or to lay something in.
Picture field(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const float margin = float(words.number(4, 1) * FINE);
    const float radius = float(words.number(2) * FINE);
    const Mask edge = rounded(width, height, margin, radius);
    const Mask inner = rounded(width, height, margin + 1.5 * FINE, radius - 1.5 * FINE);
    const Mask shade = inner.without(inner.moved(0, 3 * FINE)).blurred(2.2f * FINE) * inner;
    Picture picture(width, height);
    picture.draw(filled(edge, Ramp{0x3A2034, 0x6A4850}));
    picture.draw(filled(inner, rgb(words.colour(3))));
    picture.draw(filled(shade * 0.55f, rgb(0x2A1028)));
    return fine(picture);
}

/// border WIDTH HEIGHT RADIUS COLOUR MARGIN: only a shining line.
Picture border(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const float margin = float(words.number(4) * FINE);
    const float radius = float(words.number(2) * FINE);
    const Mask line = rounded(width, height, margin, radius)
                          .without(rounded(width, height, margin + 2.5 * FINE, radius - 2.5 * FINE));
    const Colour colour = rgb(words.colour(3));
    Picture picture(width, height);
    picture.draw(filled(line.blurred(3 * FINE) * 1.3f, colour));
    picture.draw(filled(line, mix(colour, rgb(0xFFFFFF), 0.45f)));
    return fine(picture);
}

/// rim WIDTH HEIGHT RADIUS MARGIN THICKNESS: gold around a picture, whose square corners it covers.
Picture rim(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const float radius = float(words.number(2) * FINE);
    const float margin = float(words.number(3) * FINE);
    const float thickness = float(words.number(4) * FINE);
    const Mask outer = rounded(width, height, margin, radius);
    const Mask line = outer.without(rounded(width, height, margin + thickness, radius - thickness * 0.6f));
    Picture picture(width, height);
    picture.draw(shadow(line, 2 * FINE, FINE, 0.7f));
    picture.draw(filled(line.grown(float(FINE) * 0.75f), rgb(0x12081C)));
    picture.draw(relief(line, Material::named("gold"), thickness * 0.45f, 1.2f));
    return fine(picture);
}

/// bar WIDTH HEIGHT RADIUS MATERIAL: a filled bar's body.
Picture bar(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const Mask shape = rounded(width, height, 1, words.number(2) * FINE);
    return fine(relief(shape, Material::named(words.text(3)), float(height) * 0.42f, 0.9f));
}

/// band WIDTH HEIGHT COLOUR PERCENT left|right|both|none: a plate that fades out at its ends, between golden lines.
Picture band(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const std::string fading = words.text(4);
    const Colour colour = rgb(words.colour(2));
    const float strength = float(words.number(3)) / 100;
    const int line = 2 * FINE;
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float across = float(x) / float(width - 1);
            float there = 1;
            if (fading == "left" || fading == "both")
                there *= smooth(0, 0.48f, across);
            if (fading == "right" || fading == "both")
                there *= smooth(1, 0.52f, across);
            const bool isLine = y < line || y >= height - line;
            const float down = float(y) / float(height - 1);
            const Colour ground = colour.lit(1.12f - 0.3f * std::abs(down - 0.4f)) * strength;
            picture.at(x, y) = (isLine ? rgb(y < line ? 0xF6CE62 : 0xB8701D) : ground) * there;
        }
    return fine(picture);
}

/// ripple WIDTH HEIGHT: a bow of light that runs downwards, as from a stone that fell into water; its wake behind it.
Picture ripple(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const float edge = 10 * FINE; // Light reaches beyond the bow itself.
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float across = (float(x) + 0.5f) / float(width) * 2 - 1;
            const float bow = (float(height) - edge) * std::sqrt(std::max(0.0f, 1 - across * across * 0.97f));
            const float behind = (bow - float(y)) / FINE;
            const float there = smooth(1, 0.25f, std::abs(across));
            const float halo = behind > 0 ? 0.5f * std::exp(-behind / 16) : 0.5f * std::exp(behind / 3);
            const float core = smooth(2.6f, 1.0f, std::abs(behind));
            const float second = 0.6f * smooth(1.6f, 0.5f, std::abs(behind - 13));
            picture.at(x, y) = rgb(0xFFFFFF) * (std::min(1.0f, halo + core + second) * there);
        }
    return fine(picture);
}

/// line WIDTH HEIGHT: a thin golden one that fades out at its ends.
Picture line(const Words& words) {
    const int width = words.number(0);
    const int height = words.number(1);
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float there =
                smooth(0, 0.48f, float(x) / float(width - 1)) * smooth(1, 0.52f, float(x) / float(width - 1));
            picture.at(x, y) = rgb(y * 2 < height ? 0xFFE9A8 : 0x8A4A20, y * 2 < height ? 0.9f : 0.7f) * there;
        }
    return picture;
}

/// dusk WIDTH HEIGHT COLOUR: a dark one that thins out upwards, below those who stand at the bottom of a screen.
Picture dusk(const Words& words) {
    Picture picture(words.number(0), words.number(1));
    for (int y = 0; y < words.number(1); ++y)
        for (int x = 0; x < words.number(0); ++x)
            picture.at(x, y) = rgb(words.colour(2), 0.85f * smooth(0.3f, 1, float(y) / float(words.number(1))));
    return picture;
}

/// header WIDTH HEIGHT: the strip that hangs from the top of a screen.
Picture header(const Words& words) {
    const int width = words.number(0);
    const int height = words.number(1);
    const int hem = height - 14;
    Picture picture(width, height);
    for (int y = 0; y < height; ++y) {
        const float down = float(y) / float(hem);
        Colour colour = mix(rgb(0x3A2A66), rgb(0x1C1238), smooth(0, 1, down));
        if (y >= hem - 5 && y < hem)
            colour = Ramp{0xFFE9A8, 0xF6CE62, 0xC98A2B, 0x7A3D12}.at(float(y - hem + 5) / 4);
        else if (y == hem - 6)
            colour = rgb(0x120A24);
        else if (y >= hem)
            colour = rgb(0x0B0616, 0.55f * (1 - smooth(float(hem), float(height), float(y))));
        for (int x = 0; x < width; ++x)
            picture.at(x, y) = colour;
    }
    return picture;
}

/// edges: pieces of a shining line around cells: an outer corner, an inner corner, a line downwards, a line across.
Picture edges(const Words&) {
    const auto shine = [](float away) {
        away = std::abs(away);
        const float core = smooth(2.0f, 0.6f, away);
        const float glow = smooth(6.0f, 0.5f, away);
        return mix(rgb(0xFFB840) * (glow * 0.9f), rgb(0xFFF8E0), core);
    };
    Picture picture(32, 32);
    for (int y = -1; y <= 12; ++y) // One pixel more all around: no seam is seen where two of them meet.
        for (int x = -1; x <= 12; ++x) {
            const float u = float(x) + 0.5f;
            const float v = float(y) + 0.5f;
            picture.at(2 + x, 2 + y) = shine(std::hypot(12 - u, 12 - v) - 6);
            picture.at(16 + x, 2 + y) = shine(std::hypot(u, v) - 6);
            if (y <= 8)
                picture.at(2 + x, 16 + y) = shine(u - 6);
            if (x <= 8)
                picture.at(18 + x, 16 + y) = shine(v - 6);
        }
    return picture;
}

/// grain SIZE: a picture of chance that can be laid side by side.
Picture grain(const Words& words) {
    const int size = words.number(0);
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float value = clouds(float(x) * 8 / float(size), float(y) * 8 / float(size), 6, 3, 8);
            const float light = smooth(0.25f, 0.75f, value);
            picture.at(x, y) = {light, light, light, 1};
        }
    return picture;
}

} // namespace

void addPlates(Recipes& recipes) {
    recipes["frame"] = {frame};
    recipes["plate"] = {plate};
    recipes["place"] = {place};
    recipes["field"] = {field};
    recipes["border"] = {border};
    recipes["bar"] = {bar};
    recipes["band"] = {band};
    recipes["rim"] = {rim};
    recipes["ripple"] = {ripple};
    recipes["line"] = {line};
    recipes["dusk"] = {dusk};
    recipes["header"] = {header};
    recipes["edges"] = {edges};
    recipes["grain"] = {grain};
}

} // namespace sandbox::content
