// What stands around the duel's field: badges on bars, the coin, edges that wipe a figure away.

#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>

namespace sandbox::content {

namespace {

/// badge WIDTH HEIGHT MATERIAL: a plate whose left end points at something; it can be stretched in its middle.
Picture badge(const Words& words) {
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    const double margin = 3 * FINE;
    const double tip = height * 0.34;
    const auto shape = [=](double inset) {
        return Mask::drawn(width, height, [=](cairo_t* cairo) {
            const double top = margin + inset, bottom = height - margin - inset, right = width - margin - inset;
            cairo_move_to(cairo, margin + inset * 1.6, height / 2.0);
            cairo_line_to(cairo, margin + tip + inset, top);
            cairo_line_to(cairo, right - tip * 0.4, top);
            cairo_curve_to(cairo, right, top, right, top, right, top + tip * 0.4);
            cairo_line_to(cairo, right, bottom - tip * 0.4);
            cairo_curve_to(cairo, right, bottom, right, bottom, right - tip * 0.4, bottom);
            cairo_line_to(cairo, margin + tip + inset, bottom);
            cairo_close_path(cairo);
            cairo_fill(cairo);
        });
    };
    const Mask rim = shape(0);
    const Mask face = shape(1.8 * FINE);
    Picture picture(width, height);
    picture.draw(shadow(rim, float(margin) * 0.5f, float(margin) * 0.3f, 0.7f));
    picture.draw(filled(rim.grown(float(FINE) * 0.5f), rgb(0x14081A)));
    picture.draw(relief(rim, Material::named("gold"), float(FINE) * 1.6f));
    picture.draw(relief(face, Material::named(words.text(2)), float(height) * 0.3f, 0.7f));
    return fine(picture);
}

/// flare WIDTH HEIGHT COLOUR: light that stands upright, brightest in its middle.
Picture flare(const Words& words) {
    const int width = words.number(0);
    const int height = words.number(1);
    const Colour colour = rgb(words.colour(2));
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float across = std::abs((float(x) + 0.5f) / float(width) * 2 - 1);
            const float up = std::abs((float(y) + 0.5f) / float(height) * 2 - 1);
            const float halo = smooth(1, 0, std::hypot(across, up)) * 0.8f;
            const float core = smooth(0.3f, 0, across) * smooth(1, 0.3f, up);
            picture.at(x, y) = colour * halo;
            const Colour bright = mix(colour, rgb(0xFFFFFF), 0.8f) * core;
            Colour& pixel = picture.at(x, y);
            pixel = {bright.r + pixel.r * (1 - bright.a), bright.g + pixel.g * (1 - bright.a),
                bright.b + pixel.b * (1 - bright.a), bright.a + pixel.a * (1 - bright.a)};
        }
    return picture;
}

/// coin ICON SIZE GROUND: a heavy golden one with a milled edge.
Picture coin(const Words& words) {
    const int size = words.number(1) * FINE;
    const double middle = size / 2.0;
    const double radius = size * 0.47;
    const Mask milled = Mask::drawn(size, size, [=](cairo_t* cairo) {
        constexpr int TEETH = 72;
        for (int i = 0; i < 2 * TEETH; ++i) {
            const double angle = std::numbers::pi * i / TEETH;
            const double away = radius * (i % 2 ? 1 : 0.975);
            cairo_line_to(cairo, middle + std::cos(angle) * away, middle + std::sin(angle) * away);
        }
        cairo_close_path(cairo);
        cairo_fill(cairo);
    });
    const Mask ring =
        disc(size, size, middle, middle, radius * 0.88).without(disc(size, size, middle, middle, radius * 0.8));
    const Mask ground = disc(size, size, middle, middle, radius * 0.78);
    const int iconSize = int(radius * 1.1);
    const Mask icon = Icons::shape(words.text(0), iconSize, (size - iconSize) / 2);

    Picture picture(size, size);
    picture.draw(filled(milled.grown(float(FINE)), rgb(0x1A0C1E)));
    picture.draw(relief(milled, Material::named("gold"), float(radius) * 0.1f));
    picture.draw(shadow(ring, float(size) * 0.008f, float(size) * 0.008f, 0.7f));
    picture.draw(relief(ring, Material::named("gold"), float(radius) * 0.03f));
    picture.draw(filled(ground.grown(float(FINE)), rgb(0x2A1020)));
    picture.draw(relief(ground, Material::named(words.text(2)), float(radius) * 0.5f, 0.4f));
    picture.draw(shadow(icon, float(size) * 0.02f, float(size) * 0.02f, 0.8f));
    picture.draw(relief(icon, Material::named("gold"), float(size) * 0.03f));
    return fine(picture);
}

/// wisps WIDTH HEIGHT SEED: covers all at its right edge and nearly nothing at its left, with shreds between.
Picture wisps(const Words& words) {
    const int width = words.number(0);
    const int height = words.number(1);
    const float seed = float(words.number(2));
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float across = (float(x) + 0.5f) / float(width);
            const float veil = clouds(float(x) / 34 + seed, float(y) / 22 + seed, 4, 2);
            const float cover = smooth(0.35f, 0.65f, across + (veil - 0.5f) * 0.9f * (1 - std::abs(across * 2 - 1)));
            picture.at(x, y) = rgb(0x000000) * std::max(0.01f, cover);
        }
    return picture;
}

} // namespace

void addDuelViews(Recipes& recipes) {
    recipes["badge"] = {badge};
    recipes["coin"] = {coin};
    recipes["flare"] = {flare};
    recipes["wisps"] = {wisps};
}

} // namespace sandbox::content
