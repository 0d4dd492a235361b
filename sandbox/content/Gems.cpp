/*
 * Paints cut stones, spell tiles and spirit cards from the words of a recipe, and addGems enters
 * the three painters under their names. Each one multiplies the requested size by FINE, builds
 * masks for its shapes, lays shadows, fills and reliefs over one another from back to front, and
 * passes the result through fine(). The order of the drawing calls is therefore the order of the
 * layers. tile and spirit share ground() for their glowing backdrop.
 */
#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>

namespace sandbox::content {

namespace {

constexpr float TURN = 2 * std::numbers::pi_v<float>;

/// gem SIZE CORNERS MATERIAL [ICON]: a cut stone, seen from above. Each cut throws the light in its own way.
Picture gem(const Words& words) {
    // Words are counted after the recipe's name, so 0 is SIZE. Lengths below are parts of this
    // enlarged size, or multiples of FINE where they should stay fixed in final pixels.
    const int size = words.number(0) * FINE;
    const int corners = words.number(1);
    const Material& material = Material::named(words.text(2));
    const double middle = size / 2.0;
    const double radius = size * (corners == 3 ? 0.52 : corners == 4 ? 0.485 : 0.455);
    // One with an odd number of corners reaches further up than down.
    const double lower = corners % 2 ? radius * (1 - std::cos(std::numbers::pi / corners)) / 2 : 0;
    // A triangle reaches one radius up but half a radius down, so it is lowered by a quarter of
    // the radius, 0.13 of the size. The factor 0.98 lifts any stone by a hundredth of the size.
    const double centre = middle * 0.98 + lower;
    // With y growing downwards, -90 degrees puts the first corner of an odd stone at the top. Four
    // corners start at 0 and stand as a diamond; other even counts start half a step on, with a
    // flat side to the right.
    const double start = corners % 2 ? -std::numbers::pi / 2 : corners == 4 ? 0 : std::numbers::pi / corners;
    const auto polygon = [&](double part) {
        return Mask::drawn(size, size, [&](cairo_t* cairo) {
            for (int i = 0; i < corners; ++i) {
                const double angle = start + 2 * std::numbers::pi * i / corners;
                // The first call finds no current point and so begins the path.
                cairo_line_to(
                    cairo, middle + std::cos(angle) * radius * part, centre + std::sin(angle) * radius * part);
            }
            cairo_close_path(cairo);
            cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
            cairo_set_line_width(cairo, size * 0.06 * part);
            // The fill must keep the path, because the stroke that rounds the corners follows it.
            // The stroke adds half its width, 0.03 of the size times part, to the outline.
            cairo_fill_preserve(cairo);
            cairo_stroke(cairo);
        });
    };
    // Three outlines about one centre, with parallel sides: the whole stone, the area of the cuts
    // and the flat top.
    const Mask outer = polygon(0.93);
    const Mask girdle = polygon(0.86);
    const Mask table = polygon(0.52);

    Picture picture(size, size);
    picture.draw(shadow(outer, float(size) * 0.03f, float(size) * 0.035f, 0.7f));
    picture.draw(filled(outer.grown(float(FINE) * 0.6f), rgb(0x150A22)));
    picture.draw(relief(outer, material, float(size) * 0.05f));
    Picture cuts(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Outside the cuts nothing is painted, so the relief below stays visible as a border.
            if (girdle.at(x, y) <= 0)
                continue;
            const float dx = float(x) - float(middle);
            const float dy = float(y) - float(centre);
            // Two cuts to each side of the stone.
            const float place = (std::atan2(dy, dx) - float(start)) / TURN * float(corners) * 2;
            // Must round down, not towards zero. With six corners, start is 30 degrees and a cut
            // spans 30; a pixel at 20 degrees has place -0.33 and belongs to cut -1, whose middle
            // is at 15.
            const int cut = int(std::floor(place));
            const float angle = (float(cut) + 0.5f) / float(corners) / 2 * TURN + float(start);
            // How far the cut faces up and to the left, from about -1 to 1: a cut pointing
            // straight up gets 0.88.
            const float towardsLamp = std::cos(angle) * -0.47f + std::sin(angle) * -0.88f;
            // Depends on the cut's number and not on the pixel, so it shifts the tone of a whole
            // facet. Adding 64 lifts the negative numbers above zero for usual corner counts.
            const float sparkle = 0.12f * (chance(cut + 64, corners, 3) - 0.5f);
            // Before the sparkle, a cut facing up gets 0.46 + 0.40 * 0.88 = 0.81 of the ramp, and
            // one facing down 0.11.
            const float slope = 0.46f + 0.40f * towardsLamp + sparkle;
            // The flat top darkens downwards, and its upper left half is 0.10 brighter, which
            // leaves a sharp diagonal gleam.
            const float flat = 0.60f - 0.16f * dy / float(radius) + 0.10f * (dx + dy < 0 ? 1.0f : 0.0f);
            const float there = table.at(x, y);
            cuts.at(x, y) = mix(material.ramp.at(slope), material.ramp.at(flat), there) * girdle.at(x, y);
        }
    picture.draw(cuts);
    // The table less a slightly smaller copy of itself leaves a thin ring along its edge.
    const Mask rim = table.without(table.grown(-1.2f * FINE));
    picture.shine(filled(rim, rgb(0xFFFFFF)), 0, 0, 0.45f);

    if (const std::string icon = words.text(3, ""); !icon.empty()) {
        const int iconSize = int(size * (corners == 3 ? 0.42 : 0.52));
        // Centred in the square first, then lowered by the same amount as the stone.
        const Mask shape = Icons::shape(icon, iconSize, (size - iconSize) / 2).moved(0, int(lower));
        picture.draw(filled(shape.grown(1.6f * FINE), rgb(0x1A0A26, 0.55f)));
        picture.draw(relief(shape, Material::named("cream"), float(size) * 0.03f));
    }
    // The lamp itself, small and sharp.
    const Mask spot = Mask::drawn(size, size, [&](cairo_t* cairo) {
        // These steps act on the circle in reverse: it is flattened, tilted, then carried to the
        // upper left of the stone's centre.
        cairo_translate(
            cairo, middle - radius * (corners == 3 ? 0.2 : 0.42), centre - radius * (corners == 3 ? 0.3 : 0.52));
        cairo_rotate(cairo, -0.7);
        cairo_scale(cairo, 1, 0.45);
        cairo_arc(cairo, 0, 0, radius * 0.17, 0, 2 * std::numbers::pi);
        cairo_fill(cairo);
    });
    // Blurring spreads the spot, so it is multiplied by the stone's mask to keep light off the
    // surroundings.
    picture.shine(filled(spot.blurred(1.2f * FINE) * outer, rgb(0xFFFFFF)), 0, 0, 0.9f);
    return fine(picture);
}

/// A glow in the middle with rays, under a painted icon.
Picture ground(int width, int height, uint32_t inner, uint32_t outer, float x0, float y0) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float dx = float(x) - x0;
            const float dy = float(y) - y0;
            // Measured against the longer side: in a square lit from its middle, the corners come
            // to about 0.98.
            const float away = std::hypot(dx, dy) / (0.72f * float(std::max(width, height)));
            const float around = std::atan2(dy, dx) / TURN + 0.5f;
            // The angle jumps from 1 to 0 at the left. The steps per turn, 26 and 9, are repeated
            // as the last argument; change both together.
            const float ray = hills(around * 26, 0.5f, 5, 26) * 0.5f + hills(around * 9, 2.5f, 6, 9) * 0.5f;
            // Both coordinates are divided by the width, so the mist isn't stretched in a tall
            // picture.
            const float mist = clouds(float(x) / float(width) * 5, float(y) / float(width) * 5, 4, 8);
            // Rays fade in with distance, since close to the middle they would crowd into a point.
            // With ray and mist both at 0.5, the light is full up to 0.04 away and gone at 0.84.
            const float light = std::clamp(
                1.05f - away * 1.25f + (ray - 0.5f) * 0.5f * smooth(0.05f, 0.5f, away) + (mist - 0.5f) * 0.35f, 0.0f,
                1.0f);
            // An S-curve that deepens the dark and lifts the bright: 0.25 becomes 0.16, while 0.5
            // stays.
            picture.at(x, y) = mix(rgb(outer), rgb(inner), light * light * (3 - 2 * light));
        }
    return picture;
}

/// tile ICON SIZE MATERIAL INNER OUTER: a spell's picture: its sign before a light of its own colours.
Picture tile(const Words& words) {
    const int size = words.number(1) * FINE;
    const float middle = float(size) / 2;
    const int iconSize = int(size * 0.70);
    const Mask shape = Icons::shape(words.text(0), iconSize, (size - iconSize) / 2);
    const Mask card = rounded(size, size, FINE, size * 0.12);
    // The frame is what remains of the card once a card set 2.8% of the size further in is taken
    // away.
    const Mask edge = card.without(rounded(size, size, FINE + size * 0.028, size * 0.1));

    // Ground and glow cover the whole square; the corners are cut off at the end.
    Picture picture = ground(size, size, words.colour(3), words.colour(4), middle, middle);
    picture.shine(filled(shape.blurred(float(size) * 0.08f) * 1.2f, rgb(words.colour(3))), 0, 0, 0.8f);
    picture.draw(shadow(shape, float(size) * 0.03f, float(size) * 0.03f, 0.85f));
    picture.draw(filled(shape.grown(float(size) * 0.012f), rgb(0x150A22, 0.9f)));
    picture.draw(relief(shape, Material::named(words.text(2)), float(size) * 0.045f));
    picture.draw(relief(edge, Material::named("gold"), float(size) * 0.014f));
    // Comes after all the drawing, so that whatever ran over the rounded corners goes too.
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            picture.at(x, y) = picture.at(x, y) * card.at(x, y);
    return fine(picture);
}

/// spirit ICON WIDTH HEIGHT MATERIAL BASE INNER OUTER: one of those who fight for the player, as on an old card: a mask
/// before a golden sun.
Picture spirit(const Words& words) {
    const int width = words.number(1) * FINE;
    const int height = words.number(2) * FINE;
    // The card is laid out as if 400 wide. At an enlarged width of 800 a unit is 2, so the head is
    // 524 across and the margin 16. Height doesn't change the unit.
    const double unit = width / 400.0;
    const float u = float(unit);
    const double x0 = width / 2.0;
    const double y0 = height * 0.46;
    const int head = int(262 * unit);
    const double margin = 8 * unit;

    const Mask card = rounded(width, height, margin, 34 * unit);
    const Mask inner = rounded(width, height, margin + 11 * unit, 25 * unit);
    const Mask line = hollowed(width, height, margin + 21 * unit, 30 * unit)
                          .without(hollowed(width, height, margin + 23.5 * unit, 30.5 * unit));
    // The ring covers 141.5 to 150.5 units from the centre and the beams begin at 154, which
    // leaves a narrow gap. Long and short beams alternate.
    const Mask sun = Mask::drawn(width, height, [&](cairo_t* cairo) {
        cairo_translate(cairo, x0, y0);
        cairo_scale(cairo, unit, unit);
        cairo_set_line_width(cairo, 9);
        cairo_arc(cairo, 0, 0, 146, 0, 2 * std::numbers::pi);
        cairo_stroke(cairo);
        constexpr int BEAMS = 24;
        for (int i = 0; i < BEAMS; ++i) {
            const double reach = i % 2 ? 168 : 186;
            // Restoring undoes the turn; otherwise each beam's angle would be added to those
            // before it.
            cairo_save(cairo);
            cairo_rotate(cairo, 2 * std::numbers::pi * i / BEAMS);
            cairo_move_to(cairo, 154, -8);
            cairo_line_to(cairo, reach, 0);
            cairo_line_to(cairo, 154, 8);
            cairo_fill(cairo);
            cairo_restore(cairo);
        }
    });
    // Copies the small square icon into a mask the size of the card, centred on the sun. The head
    // must fit: at a unit of 1 it takes 131 above y0, so the height has to be about 285 or more.
    Mask face(width, height);
    const Mask small = Icons::shape(words.text(0), head);
    for (int y = 0; y < head; ++y)
        for (int x = 0; x < head; ++x)
            face.at((width - head) / 2 + x, int(y0) - head / 2 + y) = small.at(x, y);
    // Made from the face itself, so the backing follows whatever icon is named. It is painted
    // first, in the material BASE.
    const Mask base = face.closed(float(head) * 0.05f);

    Picture picture(width, height);
    picture.draw(shadow(card, float(margin) * 0.5f, float(margin) * 0.3f, 0.8f));
    picture.draw(filled(card.grown(1.5f * u), rgb(0x14081A)));
    picture.draw(relief(card, Material::named("gold"), 6 * u));
    Picture scene = ground(width, height, words.colour(5), words.colour(6), float(x0), float(y0));
    const Mask deep = inner.depth();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Pixels of a 5 by 5 cell share one draw, and a star fills 3 by 3 of them. Stars are
            // measured in enlarged pixels, not units, so they don't grow with the card.
            const float star = chance(x / 5, y / 5, 21) > 0.9965f && (x % 5) < 3 && (y % 5) < 3 ? 0.5f : 0.0f;
            const float edge = 0.45f + 0.55f * smooth(0, 60 * u, deep.at(x, y));
            // The star adds light with no alpha of its own. Multiplying by inner keeps the scene
            // off the golden border already painted.
            scene.at(x, y) = (scene.at(x, y).lit(edge) + Colour{star, star, star, 0}) * inner.at(x, y);
        }
    picture.draw(scene);
    picture.draw(filled(line, rgb(0xF6CE62, 0.75f)));
    picture.draw(shadow(sun, 6 * u, 5 * u, 0.6f));
    picture.draw(relief(sun, Material::named("gold"), 5 * u));
    // The glow goes over the sun but under the mask and its shadow, setting the mask apart from
    // the gold.
    picture.shine(filled(base.blurred(26 * u), rgb(words.colour(5))), 0, 0, 0.8f);
    picture.draw(shadow(base, 10 * u, 12 * u, 0.85f));
    picture.draw(filled(base.grown(3.5f * u), rgb(0x150A22)));
    picture.draw(relief(base, Material::named(words.text(4)), 24 * u, 0.8f));
    picture.draw(shadow(face, 3 * u, 3 * u, 0.8f));
    picture.draw(relief(face, Material::named(words.text(3)), 13 * u));

    // Three jewels below.
    for (int i = -1; i <= 1; ++i) {
        // The middle jewel is larger and hangs 6 units lower than its neighbours. With centres 44
        // apart and radii 19 and 13, the mounts stand 12 units apart.
        const double radius = (i ? 13 : 19) * unit;
        const double x = x0 + i * 44 * unit;
        const double y = height - 62 * unit - (i ? 6 : 0) * unit;
        const Mask mount = disc(width, height, x, y, radius);
        picture.draw(shadow(mount, 5 * u, 4 * u, 0.8f));
        picture.draw(relief(mount, Material::named("gold"), 6 * u));
        // Takes the stone's material from BASE, to match the backing of the mask.
        picture.draw(relief(disc(width, height, x, y, radius * 0.68), Material::named(words.text(4)), 10 * u));
    }
    return fine(picture);
}

} // namespace

// Assigns by name, so an entry already there under one of these names is replaced.
void addGems(Recipes& recipes) {
    recipes["gem"] = {gem};
    recipes["tile"] = {tile};
    recipes["spirit"] = {spirit};
}

} // namespace sandbox::content
