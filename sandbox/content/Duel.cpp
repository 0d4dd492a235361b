// Those who fight, their pets and their shields, from free paintings.

#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Painting.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>

namespace sandbox::content {

namespace {

constexpr float RIM = 0.5f;

Picture sized(const std::string& painting, double factor) {
    const Picture picture = Painting::load(painting);
    if (factor >= 1)
        return Painting::lit(Painting::enlarged(picture, factor), RIM);
    return Painting::lit(picture, RIM).resized(int(picture.width() * factor), int(picture.height() * factor));
}

Picture inGrey(Picture picture) {
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            Colour& colour = picture.at(x, y);
            const float light = (0.3f * colour.r + 0.59f * colour.g + 0.11f * colour.b) * 0.7f;
            colour = {light * 0.94f, light * 0.94f, light * 1.08f, colour.a};
        }
    return picture;
}

/// portrait PAINTING X Y RADIUS SIZE INNER OUTER [grey]: the face around that place in a golden ring; what stands up
/// from it reaches beyond.
Picture portrait(const Words& words) {
    const int size = words.number(4) * FINE;
    const double middle = size / 2.0;
    const double radius = size * 0.42;
    const double height = middle * 1.08;
    const Mask rim = disc(size, size, middle, height, radius);
    const Mask inner = disc(size, size, middle, height, radius * 0.86);

    Picture ground(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float away = float(std::hypot(x - middle * 0.86, y - height * 0.7) / radius);
            ground.at(x, y) = mix(rgb(words.colour(5)), rgb(words.colour(6)), smooth(0, 1.5f, away)) * inner.at(x, y);
        }

    const double factor = radius / words.number(3);
    const Picture painting = sized(words.text(0), factor);
    Picture face(size, size);
    face.draw(painting, int(middle - words.number(1) * factor), int(height - words.number(2) * factor));
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float above = smooth(float(height), float(height - radius * 0.35), float(y));
            // Beside the ring nothing shows, only above it.
            const float beside = smooth(float(radius * 0.86), float(radius * 0.74), std::abs(float(x) - float(middle)));
            face.at(x, y) = face.at(x, y) * std::max(inner.at(x, y), above * beside);
        }

    Picture picture(size, size);
    picture.draw(shadow(rim, float(size) * 0.03f, float(size) * 0.03f, 0.8f));
    picture.draw(filled(rim.grown(float(FINE)), rgb(0x1A0C1E)));
    picture.draw(relief(rim, Material::named("gold"), float(radius) * 0.14f));
    picture.draw(filled(inner.grown(float(FINE)), rgb(0x2A1020)));
    picture.draw(ground);
    picture.draw(face);
    return fine(words.text(7, "") == "grey" ? inGrey(picture) : picture);
}

/// hero PAINTING WIDTH HEIGHT PERCENT INNER OUTER [RAISED]: the whole figure, the painting so much enlarged, before a
/// glow. Raised by so many pixels, whose head is low in the painting looks over what lies before him.
Picture hero(const Words& words) {
    const int width = words.number(1);
    const int height = words.number(2);
    const Picture figure = Painting::withoutCuts(sized(words.text(0), words.number(3) / 100.0));
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float dx = (float(x) + 0.5f) / float(width) * 2 - 1;
            const float dy = (float(y) + 0.5f) / float(height) * 2 - 1;
            const float veil = clouds(float(x) / 90, float(y) / 90, 4, 3);
            const float light = smooth(1, 0, std::hypot(dx, dy) + 0.5f * (veil - 0.5f));
            picture.at(x, y) = mix(rgb(words.colour(5)), rgb(words.colour(4)), light) * (0.7f * light);
        }
    picture.draw(
        figure, int(width / 2.0 - Painting::shown(figure).middleX()), height - figure.height() - words.number(6, 0));
    // Who is larger than the picture ends in shreds of mist, not at a straight line.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float shreds = smooth(0.25f, 0.75f, clouds(float(x) / 42, float(y) / 42, 4, 9));
            const float aside = smooth(2, 22 + 90 * shreds, float(std::min(x, width - 1 - x)));
            picture.at(x, y) = picture.at(x, y) * (aside * smooth(0, 20 + 40 * shreds, float(y)));
        }
    return picture;
}

/// stranger PAINTING WIDTH HEIGHT PERCENT: a hero of whom the night shows no more than that he is there.
Picture stranger(const Words& words) {
    Picture figure = hero(Words({words.text(0), words.text(1), words.text(2), words.text(3), "6A50C8", "140A30"}));
    for (int y = 0; y < figure.height(); ++y)
        for (int x = 0; x < figure.width(); ++x) {
            Colour& colour = figure.at(x, y);
            const float light = colour.a > 0 ? (0.3f * colour.r + 0.6f * colour.g + 0.1f * colour.b) / colour.a : 0;
            colour = Ramp{0x0D0720, 0x1A1038, 0x2C1E54, 0x483478, 0x8068C0}.at(light) * colour.a;
        }
    figure = figure.mirrored();
    const int size = figure.width() / 4;
    const Mask sign = Icons::shape("help", size, size / 8);
    const int x = (figure.width() - sign.width()) / 2, y = int(figure.height() * 0.52);
    figure.draw(filled(sign.blurred(float(size) * 0.09f), rgb(0xFFC860, 0.8f)), x, y);
    figure.draw(filled(sign.grown(3), rgb(0x150A22)), x, y);
    figure.draw(relief(sign, Material::named("gold"), float(size) * 0.05f), x, y);
    return figure;
}

/// creature PAINTING SIZE: all of it, as large as fits.
Picture creature(const Words& words) {
    const int size = words.number(1);
    const Picture painting = Painting::load(words.text(0));
    const Painting::Area area = Painting::shown(painting);
    const double factor = size * 0.94 / std::max(area.right - area.left, area.bottom - area.top);
    const Picture body = sized(words.text(0), factor);
    Picture picture(size, size);
    picture.draw(body, int(size / 2.0 - area.middleX() * factor), int(size / 2.0 - area.middleY() * factor));
    return picture;
}

/// shield SIZE PIECE: that of a player, whole (0) or one of the four pieces that it breaks into. All have the same size
/// and place.
Picture shield(const Words& words) {
    const int size = words.number(0) * FINE;
    const int margin = size / 12;
    const Mask body = Icons::shape("shield", size - 2 * margin, margin);
    const Mask sign = Icons::shape("polar-star", size / 3, size / 3);
    const Mask field = body.grown(-float(size) * 0.07f);

    Picture picture(size, size);
    picture.draw(filled(body.grown(float(size) * 0.02f), rgb(0x150A22)));
    picture.draw(relief(body, Material::named("silver"), float(size) * 0.04f));
    picture.draw(filled(field.grown(float(FINE)), rgb(0x102838)));
    picture.draw(relief(field, Material::named("turquoise"), float(size) * 0.12f, 0.7f));
    picture.draw(shadow(sign.moved(0, -size / 24), float(size) * 0.02f, float(size) * 0.02f, 0.7f));
    picture.draw(relief(sign.moved(0, -size / 24), Material::named("cream"), float(size) * 0.03f));

    const int piece = words.number(1);
    if (piece == 0)
        return fine(picture);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Four cracks meet in the middle. The pieces lie apart, or three of them would look like all.
            const float dx = float(x) / float(size) - 0.48f;
            const float dy = float(y) / float(size) - 0.43f;
            const float ragged = 0.03f * (hills(dx * 16, dy * 16, 4) - 0.5f) * 2;
            const float place = std::atan2(dy, dx) / (2 * std::numbers::pi_v<float>)+0.5f + ragged;
            const float part = std::fmod(1.97f - place, 1.0f) * 4; // The first two lie below.
            const float edge = std::min(std::abs(part - std::round(part)), 0.5f) * std::hypot(dx, dy);
            const bool isMine = int(part) % 4 + 1 == piece;
            picture.at(x, y) =
                isMine ? picture.at(x, y).lit(smooth(0, 0.02f, edge)) * smooth(0.006f, 0.012f, edge) : Colour{};
        }
    return fine(picture);
}

/// shielded SIZE X RECIPE...: what another recipe paints, with a hollow in its middle, so far from the left, that a
/// shield of that size fills piece by piece.
Picture shielded(const Words& words) {
    Picture picture = allRecipes().at(words.text(2)).paint(words.from(3));
    const int size = words.number(0) * FINE;
    const int margin = size / 12;
    const Mask hollow = Icons::shape("shield", size - 2 * margin, margin);
    const Mask sign = Icons::shape("polar-star", size / 3, size / 3).moved(0, -size / 24);
    const Mask fallen = hollow.without(hollow.moved(0, 3 * FINE)).blurred(2 * FINE) * hollow;
    Picture place(size, size);
    place.draw(filled(hollow.moved(0, FINE), rgb(0xFFE9B0) * 0.3f)); // The lower edge catches the light.
    place.draw(filled(hollow, rgb(0x120A24) * 0.75f));
    place.draw(filled(fallen, rgb(0x000000) * 0.5f));
    place.draw(filled(hollow.without(hollow.grown(-float(FINE))), rgb(0x7FE9E6) * 0.3f));
    place.draw(filled(sign, rgb(0x7FE9E6) * 0.16f));
    return picture.draw(fine(place), words.number(1), (picture.height() - words.number(0)) / 2);
}

/// pointer SIZE: a hand in a golden cuff that points up; its finger ends a little left of the middle, at the top.
Picture pointer(const Words& words) {
    const int size = words.number(0) * FINE;
    const double middle = size / 2.0;
    // The icon points down; here it is turned round, and its wrist cut straight for the cuff.
    constexpr double TURN = 218 * std::numbers::pi / 180;
    const Mask icon = Icons::shape("pointing", int(size * 0.84), int(size * 0.08));
    Mask hand(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const double dx = x - middle;
            const double dy = y - middle;
            const double fromX = middle + dx * std::cos(TURN) + dy * std::sin(TURN);
            const double fromY = middle - dx * std::sin(TURN) + dy * std::cos(TURN);
            if (fromX >= 0 && fromY >= 0 && fromX < size - 1 && fromY < size - 1 && y < size * 0.80)
                hand.at(x, y) = icon.at(int(fromX), int(fromY));
        }
    hand = hand.blurred(float(FINE) * 0.6f);
    const Mask cuff = Mask::drawn(size, size, [&](cairo_t* cairo) {
        cairo_translate(cairo, size * 0.59, size * 0.82);
        cairo_rotate(cairo, -0.12);
        roundedPath(cairo, -size * 0.14, -size * 0.065, size * 0.28, size * 0.13, size * 0.05);
        cairo_fill(cairo);
    });

    Picture picture(size, size);
    const Mask all = hand.joined(cuff);
    picture.draw(shadow(all, float(size) * 0.03f, float(size) * 0.03f, 0.7f));
    picture.draw(filled(all.grown(float(size) * 0.016f), rgb(0x150A22)));
    picture.draw(relief(hand, Material::named("cream"), float(size) * 0.045f));
    picture.draw(filled(cuff.grown(float(size) * 0.012f), rgb(0x150A22)));
    picture.draw(relief(cuff, Material::named("gold"), float(size) * 0.05f));
    return fine(picture);
}

} // namespace

void addDuel(Recipes& recipes) {
    recipes["creature"] = {creature};
    recipes["hero"] = {hero};
    recipes["pointer"] = {pointer};
    recipes["portrait"] = {portrait};
    recipes["shield"] = {shield};
    recipes["shielded"] = {shielded};
    recipes["stranger"] = {stranger};
}

} // namespace sandbox::content
