// The way into a duel, and the light on what it brings.

#include "sandbox/content/Arena.h"

#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Lettering.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>

namespace sandbox::content {

namespace {

/// fog WIDTH HEIGHT COLOUR: drifting along the ground, thick at the bottom, in wisps at the top.
Picture fog(const Words& words) {
    const int width = words.number(0), height = words.number(1);
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float down = (float(y) + 0.5f) / float(height);
            const float wisps = clouds(float(x) / float(height) * 2.2f, down * 5, 5, 81);
            const float there = smooth(0.06f, 0.75f, down - (0.62f - wisps) * 1.1f) * smooth(0, 0.2f, down);
            picture.at(x, y) = rgb(words.colour(2)).lit(0.8f + 0.4f * wisps) * (0.6f * there);
        }
    return picture;
}

/// halo SIZE COLOUR: light that falls on a wall.
Picture halo(const Words& words) {
    const int size = words.number(0);
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float away = std::hypot(float(x) + 0.5f - float(size) / 2, float(y) + 0.5f - float(size) / 2);
            picture.at(x, y) = rgb(words.colour(1)) * (0.8f * smooth(float(size) * 0.49f, 0, away));
        }
    return picture;
}

/// pennant WIDTH HEIGHT COLOUR: a band of enamel that points to the left and thins out to the right.
Picture pennant(const Words& words) {
    const int width = words.number(0) * FINE, height = words.number(1) * FINE;
    const double margin = 6 * FINE, point = height * 0.34;
    const auto shape = [=](double inset) {
        return Mask::drawn(width, height, [=](cairo_t* cairo) {
            cairo_move_to(cairo, margin + inset * 1.7, height / 2.0);
            cairo_line_to(cairo, margin + point + inset * 0.6, margin + inset);
            cairo_line_to(cairo, width, margin + inset);
            cairo_line_to(cairo, width, height - margin - inset);
            cairo_line_to(cairo, margin + point + inset * 0.6, height - margin - inset);
            cairo_close_path(cairo);
            cairo_fill(cairo);
        });
    };
    const Mask outer = shape(0), ground = shape(3 * FINE);
    const Mask fallen = ground.without(ground.moved(0, 5 * FINE)).blurred(4 * FINE) * ground;
    const Colour colour = rgb(words.colour(2));
    Picture picture(width, height);
    picture.draw(shadow(outer, 3 * FINE, 2 * FINE, 0.7f));
    picture.draw(filled(outer.grown(float(FINE) * 0.75f), rgb(0x12081C)));
    picture.draw(relief(outer, Material::named("gold"), 2 * FINE, 1.2f));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.at(x, y) =
                (colour.lit(1.25f - 0.5f * float(y) / float(height)) * ground.at(x, y)).over(picture.at(x, y));
    picture.draw(filled(fallen * 0.6f, rgb(0x0B0616)));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.at(x, y) = picture.at(x, y) * smooth(1, 0.45f, float(x) / float(width));
    return fine(picture);
}

/// title "TEXT" SIZE MATERIAL RIM: letters within a rim of their own, as on a coat of arms.
Picture title(const Words& words) {
    const double size = words.number(1) * FINE;
    const int width = int(Lettering::width(words.text(0), size) + size * 0.6) / FINE * FINE;
    const int height = int(size * 1.45) / FINE * FINE;
    const Mask shape = Lettering::shape(words.text(0), width, height, size);
    const float unit = float(size);
    const Mask gap = shape.grown(unit * 0.022f), rim = shape.grown(unit * 0.05f), edge = shape.grown(unit * 0.062f);
    Picture picture(width, height);
    picture.draw(shadow(edge, unit * 0.06f, unit * 0.06f, 0.85f));
    picture.draw(filled(edge.joined(edge.moved(0, int(unit * 0.02f))), rgb(0x1C0A20)));
    picture.draw(relief(rim, Material::named(words.text(3)), unit * 0.02f, 1.2f));
    picture.draw(filled(gap, rgb(0x2A0A18)));
    picture.draw(relief(shape, Material::named(words.text(2)), unit * 0.06f));
    return fine(picture);
}

} // namespace

void addArena(Recipes& recipes) {
    recipes["fog"] = {fog};
    recipes["halo"] = {halo};
    recipes["pennant"] = {pennant};
    recipes["title"] = {title};
}

} // namespace sandbox::content
