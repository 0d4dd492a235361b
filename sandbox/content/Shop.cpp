// What is sold, and where: offers as large pictures with free places for what the client prints on them, the wheels of
// fortune, the shop itself.

#include "sandbox/content/Shop.h"

#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <array>
#include <cmath>
#include <stdexcept>

namespace sandbox::content {

namespace {

struct Place {
    double x;
    double y;
    double size;
};

/// A heap of things, those behind first: the more one gets, the more there lie.
const std::vector<Place>& heapOf(int count) {
    static const std::map<int, std::vector<Place>> HEAPS{{1, {{230, 330, 270}}},
        {2, {{165, 285, 190}, {275, 355, 230}}}, {3, {{230, 235, 180}, {140, 365, 200}, {310, 375, 215}}},
        {5, {{150, 225, 150}, {310, 225, 150}, {95, 360, 165}, {365, 360, 165}, {230, 370, 230}}},
        {7, {{230, 180, 135}, {125, 230, 140}, {335, 230, 140}, {80, 355, 155}, {380, 355, 155}, {165, 400, 180},
                {295, 400, 190}}}};
    const auto heap = HEAPS.find(count);
    if (heap == HEAPS.end())
        throw std::runtime_error("there is no heap of " + std::to_string(count));
    return heap->second;
}

void drawThing(Picture& picture, const Words& words, size_t first, const Place& place, uint32_t glow) {
    const int size = int(place.size * FINE), margin = size / 6;
    const Mask icon = Icons::shape(words.text(first), size, margin);
    const Mask body = icon.closed(float(size) * 0.05f);
    Picture thing(icon.width(), icon.height());
    thing.shine(filled(body.blurred(float(size) * 0.08f), rgb(glow)), 0, 0, 0.55f);
    thing.draw(shadow(body, float(size) * 0.04f, float(size) * 0.04f, 0.8f));
    thing.draw(filled(body.grown(float(size) * 0.014f), rgb(0x150A22)));
    thing.draw(relief(body, Material::named(words.text(first + 2)), float(size) * 0.08f, 0.6f));
    thing.draw(shadow(icon, float(size) * 0.012f, float(size) * 0.012f, 0.8f));
    thing.draw(relief(icon, Material::named(words.text(first + 1)), float(size) * 0.045f));
    picture.draw(thing, int(place.x * FINE) - icon.width() / 2, int(place.y * FINE) - icon.height() / 2);
}

/// offer INNER OUTER [COUNT ICON MATERIAL BASE]...: 460 x 670, so many of each thing in the light of these colours,
/// with room for a title above and a price below.
Picture offer(const Words& words) {
    const int width = 460 * FINE, height = 670 * FINE;
    const Colour inner = rgb(words.colour(0)), outer = rgb(words.colour(1));
    const Mask card = rounded(width, height, 3 * FINE, 34 * FINE);
    const Mask face = rounded(width, height, 12 * FINE, 26 * FINE);

    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float dx = (float(x) / FINE - 230) / 300, dy = (float(y) / FINE - 330) / 370;
            const float away = std::hypot(dx, dy);
            const float beams = 0.5f + 0.5f * std::sin(std::atan2(dy, dx) * 12 + 0.6f);
            const float mist = clouds(float(x) / 170, float(y) / 170, 3, 11) - 0.5f;
            const float light = smooth(1.05f, 0.0f, away + 0.2f * mist) + 0.13f * beams * smooth(1.0f, 0.2f, away);
            picture.at(x, y) = mix(outer.lit(0.7f), inner, std::min(light, 1.0f)) * card.at(x, y);
        }

    for (size_t thing = 2; words.text(thing, "") != ""; thing += 4)
        for (const Place& place : heapOf(words.number(thing)))
            drawThing(picture, words, thing + 1, place, words.colour(0));

    // Dusk above and below, where the client writes.
    for (int y = 0; y < height; ++y) {
        const float down = float(y) / FINE;
        const float dusk = 0.7f * smooth(210, 30, down) + 0.8f * smooth(460, 640, down);
        if (dusk > 0)
            for (int x = 0; x < width; ++x)
                picture.at(x, y) = (outer.lit(0.32f) * dusk * card.at(x, y)).over(picture.at(x, y));
    }
    const Mask fallen = face.without(face.moved(0, 8 * FINE)).blurred(7 * FINE) * face;
    picture.draw(filled(fallen * 0.7f, rgb(0x0B0616)));
    picture.draw(filled(card.without(face).grown(FINE), rgb(0x12081C)));
    picture.draw(relief(card.without(face), Material::named("gold"), 4.2f * FINE, 1.2f));
    return fine(picture);
}

/// offercard WIDTH ...: the same, smaller, for those who stand side by side in a window.
Picture offerCard(const Words& words) {
    return offer(words.from(1)).resized(words.number(0), words.number(0) * 670 / 460);
}

/// offertag INNER OUTER ...: the same, with a tag on its lower rim for the title that the client prints there.
Picture offerTag(const Words& words) {
    constexpr int REACH = 18, WIDTH = 340, HEIGHT = 56;
    const Picture card = offer(words);
    Picture picture(card.width(), card.height() + REACH);
    picture.draw(card);
    const int width = WIDTH * FINE, height = HEIGHT * FINE;
    const Mask edge = hollowed(width, height, 4 * FINE, 9 * FINE), face = hollowed(width, height, 7 * FINE, 9 * FINE);
    Picture tag(width, height);
    tag.draw(shadow(edge, 3 * FINE, 2 * FINE, 0.8f));
    tag.draw(filled(edge.grown(FINE), rgb(0x12081C)));
    tag.draw(relief(edge, Material::named("gold"), 2 * FINE, 1.2f));
    tag.draw(filled(face, Ramp{0x3A2A66, 0x1C1238}));
    picture.draw(fine(tag), (picture.width() - WIDTH) / 2, picture.height() - HEIGHT);
    return picture;
}

/// banner WIDTH HEIGHT INNER OUTER ICON MATERIAL BASE: a wide one, with a heap of the same in its middle.
Picture banner(const Words& words) {
    const int width = words.number(0) * FINE, height = words.number(1) * FINE;
    const Mask card = rounded(width, height, 3 * FINE, 26 * FINE), face = rounded(width, height, 9 * FINE, 20 * FINE);
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float across = std::abs(float(x) / float(width) - 0.5f) * 2;
            const float mist = clouds(float(x) / 150, float(y) / 110, 3, 31) - 0.5f;
            picture.at(x, y) =
                mix(rgb(words.colour(3)).lit(0.8f), rgb(words.colour(2)), smooth(1.1f, 0, across + 0.5f * mist)) *
                card.at(x, y);
        }
    const double x = words.number(0) / 2.0, y = words.number(1) / 2.0, size = words.number(1) * 0.7;
    for (const double side : {-1.0, 1.0})
        drawThing(picture, words, 4, {x + side * size * 0.75, y + size * 0.1, size * 0.75}, words.colour(2));
    drawThing(picture, words, 4, {x, y, size}, words.colour(2));
    picture.draw(filled(card.without(face).grown(FINE), rgb(0x12081C)));
    picture.draw(relief(card.without(face), Material::named("gold"), 2.8f * FINE, 1.2f));
    return fine(picture);
}

/// day GROUND [ICON MATERIAL]: the place of one day's gift, with a mark in its corner.
Picture day(const Words& words) {
    const int size = 110 * FINE;
    const Mask edge = rounded(size, size, 3 * FINE, 22 * FINE), ground = rounded(size, size, 7 * FINE, 18 * FINE);
    const Mask shade = ground.without(ground.moved(0, 6 * FINE)).blurred(5 * FINE) * ground;
    Picture picture(size, size);
    picture.draw(filled(edge.grown(FINE), rgb(0x12081C)));
    picture.draw(relief(edge, Material::named("gold"), 2.4f * FINE, 1.2f));
    picture.draw(filled(ground, Ramp{words.colour(0), words.colour(0)}));
    picture.draw(filled(shade * 0.7f, rgb(0x0B0616)));
    if (words.text(1, "") != "")
        drawThing(picture, Words({words.text(1), words.text(2), words.text(2)}), 0, {88, 22, 30}, 0);
    return fine(picture);
}

/// barrel WIDTH HEIGHT: a drum of ivory that turns about its height, between two golden hoops. Its middle is that of
/// the symbols, a little below that of the picture.
Picture barrel(const Words& words) {
    constexpr int RISE = 24 * FINE;
    const int width = words.number(0) * FINE, height = words.number(1) * FINE;
    const double hoop = height * 0.085;
    const Mask body = Mask::drawn(width, height, [&](cairo_t* cairo) {
        roundedPath(cairo, width * 0.04, hoop * 0.6, width * 0.92, height - hoop * 1.2, 8 * FINE);
        cairo_fill(cairo);
    });
    Picture picture(width, height);
    picture.draw(shadow(body, 8 * FINE, 6 * FINE, 0.8f));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Round: light where it faces us, night where it turns away.
            const float across = std::abs(float(x) / float(width) - 0.47f) * 2;
            const float round = std::sqrt(std::max(0.0f, 1 - across * across * 0.98f));
            const Colour ivory = mix(rgb(0x3A2038), rgb(0xFFF3D2), smooth(0.1f, 0.95f, round));
            picture.at(x, y) = (ivory * body.at(x, y)).over(picture.at(x, y));
        }
    for (const double top : {hoop * 0.1, height - hoop * 1.35}) {
        const Mask ring = Mask::drawn(width, height, [&](cairo_t* cairo) {
            roundedPath(cairo, FINE, top, width - 2 * FINE, hoop * 1.25, hoop * 0.6);
            cairo_fill(cairo);
        });
        picture.draw(shadow(ring, 4 * FINE, 4 * FINE, 0.7f));
        picture.draw(filled(ring.grown(FINE), rgb(0x12081C)));
        picture.draw(relief(ring, Material::named("gold"), float(hoop) * 0.5f));
    }
    return fine(Picture(width, height + RISE).draw(picture, 0, RISE));
}

/// bazaar WIDTH HEIGHT [ICON MATERIAL BASE]: lanterns in the evening, far behind what lies on the counter.
Picture bazaar(const Words& words) {
    const int width = words.number(0), height = words.number(1);
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float down = float(y) / float(height), across = float(x) / float(width) - 0.5f;
            const float mist = clouds(float(x) / 260, float(y) / 200, 4, 23) - 0.5f;
            const float glow = smooth(0.75f, 0.0f, std::hypot(across * 1.25f, (down - 0.62f) * 1.1f) + 0.25f * mist);
            picture.at(x, y) = mix(rgb(0x1A1036).lit(1 + 0.3f * mist), rgb(0xB8603A), glow * 0.8f);
        }
    static constexpr std::array<uint32_t, 5> LIGHTS{0xFFC76A, 0xFF9A5A, 0xFFE2A0, 0xC98CFF, 0x6FD8D0};
    for (int i = 0; i < 90; ++i) {
        const float near = chance(i, 1, 5);
        const double radius = (0.008 + 0.032 * near * near) * width;
        const double x = chance(i, 2, 5) * width, y = (0.08 + 0.84 * chance(i, 3, 5)) * height;
        const int size = int(radius * 3);
        const Mask lamp = disc(size, size, size / 2.0, size / 2.0, radius).blurred(float(radius) * 0.14f);
        picture.shine(filled(lamp, rgb(LIGHTS[size_t(i) % LIGHTS.size()])), int(x) - size / 2, int(y) - size / 2,
            0.10f + 0.26f * chance(i, 4, 5) * (1 - 0.6f * near));
    }
    if (words.text(2, "") != "") {
        Picture things(width * FINE, height * FINE);
        drawThing(things, words, 2, {width / 2.0, height / 2.0, height * 0.8}, 0xFFD890);
        picture.draw(fine(things));
    }
    return picture;
}

} // namespace

void addShop(Recipes& recipes) {
    recipes["offer"] = {offer};
    recipes["offercard"] = {offerCard};
    recipes["offertag"] = {offerTag};
    recipes["banner"] = {banner};
    recipes["day"] = {day};
    recipes["barrel"] = {barrel};
    recipes["bazaar"] = {bazaar};
}

} // namespace sandbox::content
