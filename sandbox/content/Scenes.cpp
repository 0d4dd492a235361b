#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Landscape.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>

namespace sandbox::content {

namespace {

/// 1 on the level, 0 where it is too steep for trees.
float gentle(const std::function<float(float, float)>& ground, float x, float z) {
    constexpr float STEP = 0.05f;
    const float height = ground(x, z);
    return smooth(1.5f, 0.8f, std::hypot(ground(x + STEP, z) - height, ground(x, z + STEP) - height) / STEP);
}

/// Two who are about to fight, each on a cliff at one side, in front of an evening picture.
Picture addDuelists(Picture picture) {
    const int width = picture.width();
    const int height = picture.height();
    const double unit = height / 1300.0; // Drawn for this height; the picture may be a smaller one.
    const auto shape = [&](const std::function<void(cairo_t*)>& paint) {
        return Mask::drawn(width, height, [&](cairo_t* cairo) {
            cairo_scale(cairo, unit, unit);
            paint(cairo);
        });
    };
    const double right = width / unit;

    const Mask cliffs = shape([&](cairo_t* cairo) {
        for (const double side : {1.0, -1.0}) {
            cairo_save(cairo);
            cairo_translate(cairo, side > 0 ? 0 : right, 0);
            cairo_scale(cairo, side, 1);
            cairo_move_to(cairo, -10, side > 0 ? 760 : 800);
            for (int i = 0; i <= 110; ++i) {
                const double x = i * 8.0;
                const double drop = std::pow(std::max(0.0, x - 560) / 320, 2.0) * 420;
                const double slope = (side > 0 ? 760 : 800) + 130 * smooth(0, 420, float(x)) + drop;
                cairo_line_to(cairo, x,
                    slope +
                        34 * (clouds(float(x) / 70, float(side) * 9, 4, 61) - 0.5) * (x > 430 && x < 560 ? 0.25 : 1));
            }
            cairo_line_to(cairo, 880, 1320);
            cairo_line_to(cairo, -10, 1320);
            cairo_fill(cairo);
            // Pines on the high ends.
            for (int i = 0; i < 9; ++i) {
                const double x = 10 + i * 42 + 22 * chance(i, 1, 63);
                const double size = 210 - i * 13 + 60 * chance(i, 2, 63);
                const double foot = (side > 0 ? 775 : 815) + 110 * smooth(0, 420, float(x));
                for (int storey = 0; storey < 7; ++storey) {
                    const double top = foot - size + storey * size * 0.125;
                    const double reach = size * (0.05 + 0.030 * storey);
                    cairo_move_to(cairo, x, top);
                    cairo_line_to(cairo, x - reach, top + size * 0.21 + 5 * chance(i, storey, 65));
                    cairo_line_to(cairo, x, top + size * 0.17);
                    cairo_line_to(cairo, x + reach, top + size * 0.21 + 5 * chance(i, storey, 67));
                    cairo_close_path(cairo);
                    cairo_fill(cairo);
                }
                cairo_rectangle(cairo, x - 4, foot - size * 0.2, 8, size * 0.4);
                cairo_fill(cairo);
            }
            cairo_restore(cairo);
        }
    });

    const double knightX = 545;
    const double mageX = right - 545;
    const double knightY = 896;
    const double mageY = 936;
    const Mask knight = shape([&](cairo_t* cairo) {
        cairo_translate(cairo, knightX, knightY);
        // Cape, blown back.
        cairo_move_to(cairo, 10, -182);
        cairo_curve_to(cairo, -30, -186, -44, -130, -70, -92);
        cairo_curve_to(cairo, -92, -60, -128, -52, -142, -62);
        cairo_curve_to(cairo, -130, -36, -104, -18, -76, -22);
        cairo_curve_to(cairo, -58, -6, -30, -10, -14, -30);
        cairo_line_to(cairo, 16, -110);
        cairo_fill(cairo);
        // Legs in a wide stand.
        cairo_move_to(cairo, -20, -112);
        cairo_curve_to(cairo, -30, -70, -40, -40, -38, 4);
        cairo_line_to(cairo, -10, 4);
        cairo_curve_to(cairo, -14, -30, -4, -56, 4, -78);
        cairo_curve_to(cairo, 20, -56, 28, -34, 26, 4);
        cairo_line_to(cairo, 54, 4);
        cairo_curve_to(cairo, 46, -6, 46, -60, 22, -112);
        cairo_fill(cairo);
        // Breast, shoulders, helmet with its crest.
        cairo_move_to(cairo, -22, -106);
        cairo_curve_to(cairo, -26, -140, -36, -160, -30, -178);
        cairo_curve_to(cairo, -12, -194, 20, -194, 34, -178);
        cairo_curve_to(cairo, 38, -158, 26, -134, 24, -106);
        cairo_fill(cairo);
        cairo_arc(cairo, 4, -206, 17, 0, 2 * std::numbers::pi);
        cairo_fill(cairo);
        cairo_move_to(cairo, 16, -220);
        cairo_curve_to(cairo, 2, -244, -30, -240, -46, -214);
        cairo_curve_to(cairo, -30, -222, -18, -218, -10, -206);
        cairo_fill(cairo);
        // The arm that holds the sword out.
        cairo_move_to(cairo, 20, -184);
        cairo_line_to(cairo, 52, -158);
        cairo_line_to(cairo, 84, -168);
        cairo_line_to(cairo, 88, -154);
        cairo_line_to(cairo, 50, -138);
        cairo_line_to(cairo, 20, -156);
        cairo_fill(cairo);
    });
    const Mask sword = shape([&](cairo_t* cairo) {
        cairo_translate(cairo, knightX + 86, knightY - 162);
        cairo_rotate(cairo, -0.62);
        cairo_rectangle(cairo, -14, -2.5, 16, 5);
        cairo_rectangle(cairo, 2, -14, 5, 28);
        cairo_fill(cairo);
        cairo_move_to(cairo, 7, -5);
        cairo_line_to(cairo, 118, -3.5);
        cairo_line_to(cairo, 134, 0);
        cairo_line_to(cairo, 118, 3.5);
        cairo_line_to(cairo, 7, 5);
        cairo_fill(cairo);
    });
    const Mask mage = shape([&](cairo_t* cairo) {
        cairo_translate(cairo, mageX, mageY);
        cairo_scale(cairo, -1, 1);
        // A long robe in the wind.
        cairo_move_to(cairo, -16, -176);
        cairo_curve_to(cairo, -34, -130, -42, -80, -84, -34);
        cairo_curve_to(cairo, -100, -18, -116, -14, -122, -18);
        cairo_curve_to(cairo, -104, 2, -70, 8, -40, 4);
        cairo_line_to(cairo, 44, 4);
        cairo_curve_to(cairo, 34, -40, 30, -120, 24, -174);
        cairo_fill(cairo);
        // Hood.
        cairo_move_to(cairo, -24, -168);
        cairo_curve_to(cairo, -30, -200, -22, -226, -20, -248);
        cairo_curve_to(cairo, 0, -236, 24, -222, 24, -198);
        cairo_curve_to(cairo, 24, -186, 30, -176, 28, -164);
        cairo_fill(cairo);
        // A wide sleeve, and the staff in the hand.
        cairo_move_to(cairo, 14, -172);
        cairo_curve_to(cairo, 34, -160, 52, -156, 74, -160);
        cairo_line_to(cairo, 76, -148);
        cairo_curve_to(cairo, 66, -130, 60, -118, 62, -104);
        cairo_curve_to(cairo, 44, -114, 24, -124, 12, -130);
        cairo_fill(cairo);
        cairo_set_line_width(cairo, 6);
        cairo_move_to(cairo, 66, 6);
        cairo_line_to(cairo, 78, -232);
        cairo_stroke(cairo);
        cairo_set_line_width(cairo, 4.5);
        cairo_arc(cairo, 80, -250, 19, 0.9 * std::numbers::pi, 2.45 * std::numbers::pi);
        cairo_stroke(cairo);
    });

    const Mask front = cliffs.joined(knight).joined(mage).joined(sword);
    const float u = float(unit);
    Picture dark(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float down = smooth(float(760 * unit), float(1150 * unit), float(y));
            const float rough = clouds(float(x) / (26 * u), float(y) / (12 * u), 4, 69);
            const Colour ground = mix(rgb(0x2C1A46), rgb(0x0D0820), down).lit(0.72f + 0.56f * rough);
            dark.at(x, y) = ground * front.at(x, y);
        }
    // The sun stands between them: it catches the edges that look inwards.
    const int edge = std::max(1, int(3 * unit));
    const Mask fromLeft = front.without(front.moved(-edge, edge));
    const Mask fromRight = front.without(front.moved(edge, edge));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float lit = x < width / 2 ? fromLeft.at(x, y) : fromRight.at(x, y);
            const float near = 1 - std::abs(float(x) / float(width) - 0.5f) * 1.1f;
            dark.at(x, y) += rgb(0xFFB46A) * (lit * near * 0.85f) * 0.9f;
            dark.at(x, y).a = std::min(1.0f, dark.at(x, y).a);
        }
    picture.draw(dark);

    // Steel and magic shine by themselves.
    const auto glow = [&](const Mask& what, uint32_t colour, float reach, float strength) {
        picture.shine(filled(what.blurred(reach * u) * strength, rgb(colour)));
    };
    glow(sword, 0xFFC060, 26, 3.2f);
    glow(sword, 0xFFE0A0, 8, 1.6f);
    picture.shine(filled(sword, rgb(0xFFF4D8)));
    const double orbX = mageX - 80;
    const double orbY = mageY - 250;
    const Mask orb = disc(width, height, orbX * unit, orbY * unit, 11 * unit);
    glow(orb, 0x30C8E8, 60, 12);
    glow(orb, 0x70F0FF, 18, 4);
    picture.shine(filled(orb, rgb(0xF0FFFF)));
    // Sparks that fly from both.
    for (int i = 0; i < 90; ++i) {
        const bool isFire = i % 2 == 0;
        const float away = chance(i, 1, 71);
        const float side = (chance(i, 2, 71) - 0.35f) * 520 * away;
        const double x = isFire ? knightX + 150 + double(side) : orbX - double(side);
        const double y = (isFire ? knightY - 210 : orbY) + (double(chance(i, 3, 71)) - 0.62) * 420 * double(away);
        const Mask spark = disc(width, height, x * unit, y * unit, (1.2 + 2.4 * double(chance(i, 4, 71))) * unit);
        picture.shine(filled(spark, rgb(isFire ? 0xFFD890 : 0xA0F6FF)), 0, 0, 0.9f - 0.5f * away);
    }

    // Dark below, where the words stand, and towards the corners.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float below = smooth(float(810 * unit), float(1000 * unit), float(y)) * 0.76f;
            const float corner =
                smooth(0.55f, 1.15f,
                    std::hypot(float(x) / float(width) * 2 - 1, (float(y) / float(height) * 2 - 1) * 0.8f)) *
                0.45f;
            picture.at(x, y) = mix(picture.at(x, y), rgb(0x0A0618), 1 - (1 - below) * (1 - corner));
        }
    return picture;
}

/// Behind a screen full of things a place is only remembered.
Picture softened(const Picture& picture) {
    // Up again in small steps: in one, the small pixels would show as a grid.
    Picture soft = picture;
    for (const int part : {5, 3, 2, 1})
        soft = soft.resized(picture.width() / part, picture.height() / part);
    return soft;
}

/// Rises from the water under a castle.
float castleRock(float x, float z, float fromCastle) {
    const float rough = clouds(x * 2.4f, z * 2.4f, 6, 11) - 0.5f;
    const float crag = crests(x * 1.1f + 3, z * 1.1f, 6, 17);
    const float rock = 1.35f * smooth(2.3f, 1.0f, fromCastle + rough * 1.3f + (crag - 0.4f) * 0.5f) - 0.35f +
                       rough * 0.12f * smooth(0.9f, 1.5f, fromCastle);
    // With a beach around it. Without one, its foot would be cut off where the water happens to stand.
    const float reach = 2.95f + 0.9f * (clouds(x * 0.7f + 9, z * 0.7f, 2, 23) - 0.5f);
    return std::max(rock, 0.75f * smooth(reach + 0.6f, reach - 1.1f, fromCastle) - 0.6f + rough * 0.05f);
}

/// moonlight WIDTH HEIGHT [castle]: still water between mountains, where duels are fought at night.
Picture moonlight(const Words& words) {
    Landscape land;
    land.width = words.number(0);
    land.height = words.number(1);
    land.hasCastle = false;
    land.eye = {0, 1.1f, -8};
    land.target = {0, 1.9f, 0};
    land.zoom = 1.7f;
    land.waterLevel = 0;
    land.snowLevel = 2.6f;
    land.ground = [](float x, float z) {
        const float valley = smooth(1.6f, 7.5f, std::abs(x + 0.5f * std::sin(z * 0.5f)) - 0.02f * z);
        const float behind = smooth(7, 18, z);
        return -0.5f + 0.4f * clouds(x, z, 4, 35) +
               std::max(valley * 4.4f, behind * 5.4f) * crests(x * 0.21f + 8, z * 0.21f, 9, 37);
    };
    if (words.text(2, "") == "castle") {
        land.hasCastle = true;
        land.castle = {0, 0.98f, 0};
        land.castleSize = 0.82f;
        land.windows = 1.6f;
        land.ground = [lake = land.ground](
                          float x, float z) { return std::max(lake(x, z), castleRock(x, z, std::hypot(x, z))); };
    }
    land.woods = [ground = land.ground](float x, float z) {
        const float height = ground(x, z);
        const float wood = smooth(0.38f, 0.5f, clouds(x * 1.1f, z * 1.1f, 3, 39)) * smooth(0.04f, 0.14f, height) *
                           smooth(2.0f, 1.2f, height);
        return wood > 0.05f ? wood * gentle(ground, x, z) * trees(x, z, 55, {0.11f, 0.2f, 0.55}) : 0.0f;
    };
    land.sun = {-0.32f, 0.52f, 0.9f};
    land.sunlight = light(0xB8D0FF, 1.5f);
    land.shade = light(0x3A4AA0, 0.42f);
    land.zenith = light(0x0B1038, 0.9f);
    land.horizon = light(0x3A5AA8, 0.75f);
    land.mistColour = light(0x3E5CA8, 0.5f);
    land.mist = 0.016f;
    land.lowMist = 0.05f;
    land.cloudCover = 0.42f;
    land.stars = 1.6f;
    land.grass = light(0x4A6A50);
    land.rock = light(0x76789A);
    land.bloom = 0.3f;
    land.rays = 0.12f;
    return land.paint();
}

/// evening WIDTH HEIGHT [calm]: a castle above a lake, the sun sets behind it. Calm, nobody fights there.
Picture evening(const Words& words) {
    Landscape land;
    land.width = words.number(0);
    land.height = words.number(1);
    land.eye = {-0.9f, 1.15f, -7.2f};
    land.target = {0.15f, 1.40f, 0};
    land.zoom = 1.85f;
    land.waterLevel = 0;
    land.snowLevel = 3.3f;
    land.ground = [](float x, float z) {
        const float fromCastle = std::hypot(x, (z - 0.4f) * 0.9f);
        const float height =
            std::max(-0.6f + 0.5f * (clouds(x * 0.5f, z * 0.5f, 4, 13) - 0.35f), castleRock(x, z, fromCastle));
        const float behind = smooth(4.5f, 16.0f, z + std::abs(x) * 0.35f);
        const float aside = smooth(3.2f, 9.0f, std::abs(x) - z * 0.10f);
        return height + std::max(behind * 5.6f, aside * 4.4f) * crests(x * 0.19f + 2.2f, z * 0.19f, 9, 15);
    };
    land.woods = [ground = land.ground](float x, float z) {
        const float height = ground(x, z);
        const float wood = smooth(0.42f, 0.55f, clouds(x * 1.3f, z * 1.3f, 3, 19)) * smooth(0.03f, 0.12f, height) *
                           smooth(2.2f, 1.4f, height) * smooth(1.0f, 1.3f, std::hypot(x, z - 0.4f));
        return wood > 0.05f ? wood * gentle(ground, x, z) * trees(x, z, 51, {0.09f, 0.15f, 0.55}) : 0.0f;
    };
    land.castle = {0, 0.98f, 0.4f};
    land.castleSize = 0.82f;
    land.sun = {0.215f, 0.125f, 1};
    land.sunlight = light(0xFFB060, 4.2f);
    land.shade = light(0x5B62C8, 0.55f);
    land.zenith = light(0x15164E, 0.8f);
    land.horizon = light(0xFF8458, 0.85f);
    land.mistColour = light(0x8A4E92, 0.45f);
    land.mist = 0.012f;
    land.lowMist = 0.014f;
    land.cloudCover = 0.62f;
    land.stars = 0.5f;
    land.windows = 1.6f;
    land.grass = light(0x52683A);
    land.rock = light(0x86707E);
    land.roof = light(0x2C7FA0);
    land.rays = 0.26f;
    land.bloom = 0.22f;
    return words.text(2, "") == "calm" ? land.paint() : addDuelists(land.paint());
}

/// island WIDTH HEIGHT [soft]: a green island with a white castle in the morning.
Picture island(const Words& words) {
    Landscape land;
    land.width = words.number(0);
    land.height = words.number(1);
    land.eye = {-1.4f, 2.3f, -7.6f};
    land.target = {0.3f, 1.16f, 0}; // The castle stands where the home screen leaves it room.
    land.zoom = 1.95f;
    land.waterLevel = 0;
    land.snowLevel = 3.0f;
    land.ground = [](float x, float z) {
        const float rock = clouds(x * 1.4f, z * 1.4f, 6, 21) - 0.5f;
        const float away = std::hypot(x * 0.85f, z) + rock * 2.0f;
        float height = -0.5f + 0.95f * smooth(4.3f, 2.0f, away) + rock * 0.4f * smooth(4.2f, 2.6f, away);
        height += 1.05f * smooth(2.0f, 0.95f, std::hypot(x, z - 0.3f) + rock * 1.1f);
        height += 3.4f * smooth(4.4f, 0.8f, std::hypot(x + 1.5f, z - 3.4f)) * crests(x * 0.4f + 5, z * 0.4f, 8, 25);
        const float far = smooth(9.0f, 20.0f, z) * crests(x * 0.12f + 1, z * 0.12f, 8, 27);
        return std::max(height, far * 4.4f - 0.8f);
    };
    land.woods = [ground = land.ground](float x, float z) {
        const float height = ground(x, z);
        const float wood = smooth(0.40f, 0.52f, clouds(x * 1.6f + 4, z * 1.6f, 3, 29)) * smooth(0.08f, 0.2f, height) *
                           smooth(1.9f, 1.2f, height) * smooth(0.9f, 1.1f, std::hypot(x, z - 0.3f));
        return wood > 0.05f ? wood * gentle(ground, x, z) * trees(x, z, 53, {0.10f, 0.17f, 0.55}) : 0.0f;
    };
    land.castle = {0, 1.42f, 0.3f};
    land.castleSize = 0.78f;
    land.sun = {-0.75f, 0.62f, -0.30f};
    land.sunlight = light(0xFFE2AC, 3.0f);
    land.shade = light(0x5C8CE8, 0.42f);
    land.zenith = light(0x1B5CC8, 0.9f);
    land.horizon = light(0x9CD8F4, 0.85f);
    land.mistColour = light(0x8CC4EC, 0.75f);
    land.mist = 0.010f;
    land.cloudCover = 0.6f;
    land.windows = 0.15f;
    land.grass = light(0x5A8A2C);
    land.rock = light(0x8C7C7E);
    land.roof = light(0x3566CC);
    land.contrast = 1.12f;
    land.richness = 1.2f;
    land.bloom = 0.15f;
    return words.text(2, "") == "soft" ? softened(land.paint()) : land.paint();
}

} // namespace

void addScenes(Recipes& recipes) {
    recipes["evening"] = {evening};
    recipes["island"] = {island};
    recipes["moonlight"] = {moonlight};
}

} // namespace sandbox::content
