// What can be collected, as cards of 310 x 420, with free places for what the client prints on them.

#include "sandbox/content/Cards.h"

#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Painting.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>
#include <stdexcept>

namespace sandbox::content {

namespace {

constexpr int WIDTH = 310 * FINE;
constexpr int HEIGHT = 420 * FINE;
constexpr double UNIT = FINE; // A pixel of the finished card.

constexpr double MARGIN = 4;
constexpr double RADIUS = 24;
constexpr double RIM = 9;
constexpr double MIDDLE_X = 155;
constexpr double PICTURE_Y = 172;

/// So far inside the card's edge.
Mask inside(double pixels) {
    return rounded(WIDTH, HEIGHT, (MARGIN + pixels) * UNIT, (RADIUS - pixels) * UNIT);
}

/// Light of the card's own colours behind its picture, with rays that are hardly there.
void paintGround(Picture& picture, uint32_t inner, uint32_t outer, double centreY = PICTURE_Y) {
    const Mask shape = inside(RIM - 1);
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x) {
            const float cover = shape.at(x, y);
            if (cover <= 0)
                continue;
            const float dx = float(x / UNIT - MIDDLE_X) / 190;
            const float dy = float(y / UNIT - centreY) / 235;
            const float away = std::hypot(dx, dy);
            const float veil = clouds(float(x) / 130, float(y) / 130, 3, 5) - 0.5f;
            const float rays = 0.5f + 0.5f * std::sin(std::atan2(dy, dx) * 14);
            const float light = smooth(1.15f, 0.05f, away + 0.22f * veil) + 0.10f * rays * smooth(1.1f, 0.3f, away);
            picture.at(x, y) = mix(rgb(outer).lit(0.75f), rgb(inner), std::min(light, 1.0f) * 0.92f) * cover;
        }
}

/// The golden rim with its shadow, and a thin line along it.
void paintFrame(Picture& picture) {
    const Mask outer = inside(0), inner = inside(RIM);
    const Mask fallen = inner.without(inner.moved(0, int(7 * UNIT))).blurred(float(6 * UNIT)) * inner;
    picture.draw(filled(fallen * 0.75f, rgb(0x0B0616)));
    picture.draw(filled(outer.without(inner).grown(float(UNIT)), rgb(0x12081C)));
    picture.draw(relief(outer.without(inner), Material::named("gold"), float(RIM * UNIT * 0.42), 1.2f));
    const Mask line = inside(RIM + 4).without(inside(RIM + 5.4));
    picture.draw(filled(line, rgb(0xF6CE62)), 0, 0, 0.4f);
}

Picture cutOut(Picture picture) {
    const Mask card = inside(-0.5);
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x)
            picture.at(x, y) = picture.at(x, y) * card.at(x, y);
    return fine(picture);
}

void paintSign(Picture& picture, const std::string& icon, const std::string& material, uint32_t glow, double size,
    double centreX, double centreY) {
    const int pixels = int(size * UNIT);
    const int margin = pixels / 5;
    const Mask shape = Icons::shape(icon, pixels, margin);
    const float unit = float(pixels);
    Picture sign(shape.width(), shape.height());
    sign.shine(filled(shape.blurred(unit * 0.09f) * 1.2f, rgb(glow)), 0, 0, 0.7f);
    sign.draw(shadow(shape, unit * 0.035f, unit * 0.035f, 0.85f));
    sign.draw(filled(shape.grown(unit * 0.013f), rgb(0x150A22, 0.95f)));
    sign.draw(relief(shape, Material::named(material), unit * 0.045f));
    picture.draw(sign, int(centreX * UNIT) - shape.width() / 2, int(centreY * UNIT) - shape.height() / 2);
}

/// A dark field below the picture, for numbers.
void paintFoot(Picture& picture, double top) {
    const Mask shape = inside(RIM - 1);
    for (int y = int(top * UNIT); y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x) {
            const float down = float(y / UNIT - top);
            const float across = std::abs(float(x / UNIT - MIDDLE_X)) / 155;
            const bool isLine = down < 2;
            const float strength = isLine ? 0.95f * smooth(1, 0.5f, across) : 0.80f * smooth(-6, 3, down);
            const Colour colour = isLine ? rgb(0xF6CE62) : rgb(0x170D30).lit(1.25f - 0.004f * down);
            picture.at(x, y) = (colour * strength * shape.at(x, y)).over(picture.at(x, y));
        }
}

void paintSocket(Picture& picture, double x, double y, double radius) {
    const Mask rim = disc(WIDTH, HEIGHT, x * UNIT, y * UNIT, radius * UNIT);
    const Mask hollow = disc(WIDTH, HEIGHT, x * UNIT, y * UNIT, (radius - 3.5) * UNIT);
    picture.draw(shadow(rim, float(3 * UNIT), float(2 * UNIT), 0.7f));
    picture.draw(relief(rim, Material::named("gold"), float(2.2 * UNIT)));
    picture.draw(filled(hollow, Ramp{0x1A1036, 0x2E1F55}));
}

void paintBar(Picture& picture, double x, double y, double width, double height) {
    const auto bar = [&](double more) {
        return Mask::drawn(WIDTH, HEIGHT, [&](cairo_t* cairo) {
            roundedPath(cairo, (x - width / 2 - more) * UNIT, (y - height / 2 - more) * UNIT, (width + 2 * more) * UNIT,
                (height + 2 * more) * UNIT, (height / 2 + more) * UNIT);
            cairo_fill(cairo);
        });
    };
    picture.draw(shadow(bar(3), float(3 * UNIT), float(2 * UNIT), 0.7f));
    picture.draw(relief(bar(3), Material::named("gold"), float(2.2 * UNIT)));
    picture.draw(relief(bar(0), Material::named("sapphire"), float(height * UNIT * 0.42), 0.8f));
}

/// card spell ICON MATERIAL INNER OUTER: a spell, with places for its price, its rest, its level and its copies.
/// card gift ICON MATERIAL INNER OUTER: a spell that nobody collects: only its price and its rest.
/// card thing ICON MATERIAL INNER OUTER: something of which there are many: a place for the number below.
/// card sign ICON MATERIAL INNER OUTER: something of which there is one.
/// card plain INNER OUTER: what the client puts there.
/// card hero PAINTING PERCENT INNER OUTER: somebody, the painting so much enlarged.
Picture card(const Words& words) {
    const std::string& kind = words.text(0);
    const size_t colours = kind == "plain" ? 1 : 3;
    const uint32_t inner = words.colour(colours), outer = words.colour(colours + 1);
    Picture picture(WIDTH, HEIGHT);
    if (kind == "spell" || kind == "gift") {
        paintGround(picture, inner, outer);
        paintSign(picture, words.text(1), words.text(2), inner, 186, MIDDLE_X, 178);
        paintFoot(picture, 308);
        paintSign(picture, "drop", "sapphire", 0x4CA8FF, 30, 86, 334);
        paintSign(picture, "hourglass", "gold", 0xFFC860, 30, 196, 334);
        paintFrame(picture);
        if (kind == "spell") {
            paintBar(picture, 178, 380, 209, 30);
            paintSocket(picture, 36.5, 380, 23);
        } else {
            for (const double x : {115.0, MIDDLE_X, 195.0})
                paintSign(picture, "polar-star", "gold", inner, x == MIDDLE_X ? 34 : 22, x, 380);
        }
    } else if (kind == "thing") {
        paintGround(picture, inner, outer);
        paintSign(picture, words.text(1), words.text(2), inner, 210, MIDDLE_X, 176);
        paintFoot(picture, 324);
        paintFrame(picture);
    } else if (kind == "sign") {
        paintGround(picture, inner, outer, 210);
        paintSign(picture, words.text(1), words.text(2), inner, 220, MIDDLE_X, 210);
        paintFrame(picture);
    } else if (kind == "plain") {
        paintGround(picture, inner, outer, 210);
        for (const auto& [radius, width] : {std::pair(112.0, 3.0), std::pair(104.0, 1.2)}) {
            const Mask ring = disc(WIDTH, HEIGHT, MIDDLE_X * UNIT, 210 * UNIT, radius * UNIT)
                                  .without(disc(WIDTH, HEIGHT, MIDDLE_X * UNIT, 210 * UNIT, (radius - width) * UNIT));
            picture.draw(shadow(ring, float(3 * UNIT), float(2 * UNIT), 0.6f));
            picture.draw(relief(ring, Material::named("gold"), float(UNIT)));
        }
        paintFoot(picture, 327);
        paintFrame(picture);
    } else if (kind == "hero") {
        paintGround(picture, inner, outer);
        const Picture painting = Painting::load(words.text(1));
        const Picture figure = Painting::lit(Painting::enlarged(painting, words.number(2) / 100.0 * FINE), 0.5f);
        picture.draw(figure, int(MIDDLE_X * UNIT - Painting::shown(figure).middleX()),
            int(34 * UNIT) - Painting::shown(figure).top);
        const Mask foot = inside(RIM - 1);
        for (int y = int(330 * UNIT); y < HEIGHT; ++y)
            for (int x = 0; x < WIDTH; ++x)
                picture.at(x, y) = (rgb(outer).lit(0.5f) * (0.9f * smooth(330, 420, float(y / UNIT)) * foot.at(x, y)))
                                       .over(picture.at(x, y));
        paintFrame(picture);
    } else {
        throw std::runtime_error("there is no card of the kind '" + kind + "'");
    }
    return cutOut(picture);
}

/// cardback ICON MATERIAL INNER OUTER: all that one sees before it is turned.
Picture cardBack(const Words& words) {
    const uint32_t inner = words.colour(2), outer = words.colour(3);
    Picture picture(WIDTH, HEIGHT);
    paintGround(picture, inner, outer, 210);
    const Material gold = Material::named("gold");

    // Two squares that stand on their tips, within each other, and a jewel where they meet.
    const auto diamond = [](double reach, double line) {
        return Mask::drawn(WIDTH, HEIGHT, [=](cairo_t* cairo) {
            cairo_translate(cairo, MIDDLE_X * UNIT, 210 * UNIT);
            cairo_scale(cairo, UNIT, UNIT * 1.36);
            cairo_set_line_width(cairo, line);
            cairo_move_to(cairo, 0, -reach);
            cairo_line_to(cairo, reach, 0);
            cairo_line_to(cairo, 0, reach);
            cairo_line_to(cairo, -reach, 0);
            cairo_close_path(cairo);
            cairo_stroke(cairo);
        });
    };
    for (const double reach : {126.0, 108.0}) {
        const Mask line = diamond(reach, reach > 120 ? 4 : 2);
        picture.draw(shadow(line, float(3 * UNIT), float(2 * UNIT), 0.6f));
        picture.draw(relief(line, gold, float(1.4 * UNIT)));
    }
    const Mask ring = disc(WIDTH, HEIGHT, MIDDLE_X * UNIT, 210 * UNIT, 74 * UNIT);
    const Mask jewel = disc(WIDTH, HEIGHT, MIDDLE_X * UNIT, 210 * UNIT, 64 * UNIT);
    picture.draw(shadow(ring, float(8 * UNIT), float(6 * UNIT), 0.8f));
    picture.draw(relief(ring, gold, float(5 * UNIT)));
    picture.draw(relief(jewel, Material::named(words.text(1)), float(30 * UNIT), 0.5f));
    paintSign(picture, words.text(0), "gold", inner, 84, MIDDLE_X, 208);
    for (const double x : {46.0, 264.0})
        for (const double y : {50.0, 370.0})
            paintSign(picture, "polar-star", "gold", inner, 34, x, y);
    paintFrame(picture);
    return cutOut(picture);
}

/// cardrim: a line of enamel in every card's golden frame, and its light upon the picture, for who dyes it.
Picture cardRim(const Words&) {
    Picture picture(WIDTH, HEIGHT);
    Mask light = inside(RIM).without(inside(RIM + 22)).blurred(float(9 * UNIT)) * inside(RIM);
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x)
            light.at(x, y) *= 0.7f * smooth(330, 250, float(y / UNIT));
    picture.draw(filled(light, rgb(0xFFFFFF)));
    const Mask line = inside(3.5).without(inside(RIM + 0.5));
    picture.draw(filled(inside(2.7).without(inside(RIM + 1.3)), rgb(0x12081C, 0.8f)));
    picture.draw(filled(line, Ramp{0xFFFFFF, 0xE0E0E0, 0xB0B0B0}));
    picture.draw(filled(inside(4.3).without(inside(5.6)), rgb(0xFFFFFF, 0.55f)));
    return fine(picture);
}

/// softpill: the dark ground of a small number, whose ends are soft.
Picture softPill(const Words&) {
    const int width = 64 * FINE, height = 44 * FINE;
    const Mask body = Mask::drawn(width, height, [&](cairo_t* cairo) {
        roundedPath(cairo, width * 0.14, height * 0.14, width * 0.72, height * 0.72, height * 0.36);
        cairo_fill(cairo);
    });
    return fine(filled(body.blurred(float(2 * FINE)), rgb(0x140C2A, 0.86f)));
}

/// pedestal WIDTH HEIGHT: a round stage of stone with a golden edge, in the light that falls on it.
Picture pedestal(const Words& words) {
    const int width = words.number(0) * FINE, height = words.number(1) * FINE;
    const double middle = width / 2.0;
    const double radius = middle * 0.93; // The shadow ends within the picture.
    const auto plate = [&](double share, double y) {
        return Mask::drawn(width, height, [&](cairo_t* cairo) {
            cairo_translate(cairo, middle, y);
            cairo_scale(cairo, radius * share, radius * share * 0.27);
            cairo_arc(cairo, 0, 0, 1, 0, 2 * std::numbers::pi);
            cairo_fill(cairo);
        });
    };
    const double top = height * 0.40, bottom = height * 0.55;
    Mask body = plate(0.94, top);
    for (double y = top; y < bottom; y += FINE)
        body = body.joined(plate(0.94, y));
    Picture picture(width, height);
    picture.draw(shadow(body, float(height) * 0.065f, float(height) * 0.06f, 0.9f));
    picture.draw(relief(body, Material::named("stone"), float(height) * 0.16f, 0.6f));
    picture.draw(relief(plate(0.94, top), Material::named("gold"), float(3 * FINE)));
    picture.draw(relief(plate(0.88, top), Material::named("stone"), float(height) * 0.05f, 0.35f));
    picture.draw(relief(plate(0.66, top).without(plate(0.63, top)), Material::named("gold"), float(2 * FINE)));
    picture.shine(filled(plate(0.6, top).blurred(float(height) * 0.1f), rgb(0xFFE2A0)), 0, 0, 0.45f);
    return fine(picture);
}

} // namespace

void addCards(Recipes& recipes) {
    recipes["softpill"] = {softPill};
    recipes["card"] = {card};
    recipes["cardback"] = {cardBack};
    recipes["cardrim"] = {cardRim};
    recipes["pedestal"] = {pedestal};
}

} // namespace sandbox::content
