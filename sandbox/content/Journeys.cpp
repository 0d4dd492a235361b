// The maps of the campaign: a country from above, a road through it, and what stands along the road.

#include "sandbox/content/Journeys.h"

#include "sandbox/content/paint/Landscape.h"
#include "sandbox/content/paint/Noise.h"
#include "sandbox/content/paint/Shapes.h"

#include <cmath>
#include <stdexcept>

namespace sandbox::content {

namespace {

constexpr float MAP_HEIGHT = 1080; // Places are told in pixels of a map of this height.
constexpr float ROAD_LEVEL = 0.3f;

// --- What people have built. Each thing in its own measure: it stands on 0 and reaches about 1 to each side ---

struct Near {
    float distance;
    uint32_t colour;
    bool isShining = false;

    Near orElse(const Near& other) const { return other.distance < distance ? other : *this; }
};
using Thing = std::function<Near(const Vector&)>;

constexpr uint32_t STONE = 0xC9BBB0, DARK_STONE = 0x8E8494, WOOD = 0x8A5A34, PLASTER = 0xEADFC8, STRAW = 0xD8A850,
                   RED = 0xC04A34, BLUE = 0x3A6AC8, SAIL = 0xFFF4DC, GOLD = 0xF2C24A, LEAVES = 0x5E9A3A,
                   DARK = 0x2A1C2E;

float box(const Vector& p, const Vector& half) {
    const Vector d{std::abs(p.x) - half.x, std::abs(p.y) - half.y, std::abs(p.z) - half.z};
    const Vector out{std::max(d.x, 0.0f), std::max(d.y, 0.0f), std::max(d.z, 0.0f)};
    return out.length() + std::min(std::max({d.x, d.y, d.z}), 0.0f);
}

/// Upright; it may narrow towards its top.
float column(const Vector& p, float radius, float topRadius, float from, float to) {
    const float up = std::clamp((p.y - from) / (to - from), 0.0f, 1.0f);
    const float side = (std::hypot(p.x, p.z) - radius * (1 - up) - topRadius * up) * 0.9f;
    return std::max({side, from - p.y, p.y - to});
}

/// A roof whose ridge runs along x.
float gable(const Vector& p, float length, float halfWidth, float from, float to) {
    const float slope = (std::abs(p.z) * (to - from) + (p.y - to) * halfWidth) / std::hypot(to - from, halfWidth);
    return std::max({slope, std::abs(p.x) - length, from - p.y});
}

float ball(const Vector& p, float radius) {
    return p.length() - radius;
}

Vector turned(const Vector& p, float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {p.x * std::cos(angle) + p.z * std::sin(angle), p.y, p.z * std::cos(angle) - p.x * std::sin(angle)};
}

Near house(const Vector& p, uint32_t roof) {
    return Near{box(p - Vector{0, 0.2f, 0}, {0.46f, 0.24f, 0.3f}), PLASTER}
        .orElse({gable(p, 0.54f, 0.42f, 0.38f, 0.82f), roof})
        .orElse({box(p - Vector{0.28f, 0.75f, 0.1f}, {0.06f, 0.16f, 0.06f}), DARK_STONE})
        .orElse({box(p - Vector{-0.1f, 0.12f, -0.31f}, {0.08f, 0.14f, 0.02f}), WOOD})
        .orElse({box(p - Vector{0.22f, 0.24f, -0.31f}, {0.06f, 0.06f, 0.02f}), GOLD, true});
}

Near boat(const Vector& p) {
    const float narrow = 1 - 0.55f * p.x * p.x * 3;
    const float hull = std::max(box(p - Vector{0, 0.06f, 0}, {0.42f, 0.09f, 0.17f * narrow}), -p.y) * 0.7f;
    const float sail = std::max(box(p - Vector{-0.02f, 0.62f, 0}, {0.3f, 0.4f, 0.015f}),
        (std::abs(p.x + 0.02f) * 0.85f + (p.y - 1.0f) * 0.4f) * 0.9f);
    return Near{hull, WOOD}.orElse({column(p, 0.02f, 0.02f, 0, 1.1f), WOOD}).orElse({sail, SAIL});
}

Near battlements(const Vector& p, float radius, float height, uint32_t colour) {
    const float angle = std::atan2(p.z, p.x) * 8 / (2 * std::numbers::pi_v<float>);
    const bool isGap = std::abs(angle - std::round(angle)) < 0.25f;
    const float crown =
        column(p, radius * 1.2f, radius * 1.2f, height - radius * 0.4f, height + (isGap ? 0.1f : 0.45f) * radius);
    const float inside = column(p, radius * 0.95f, radius * 0.95f, height, height + radius);
    return Near{column(p, radius, radius * 0.9f, 0, height), colour}.orElse({std::max(crown, -inside), colour});
}

Near flag(const Vector& p, float from, uint32_t colour) {
    return Near{column(p, 0.02f, 0.02f, from, from + 0.7f), WOOD}.orElse(
        {box(p - Vector{0.22f, from + 0.55f + 0.04f * std::sin(p.x * 14), 0}, {0.2f, 0.13f, 0.012f}) * 0.8f, colour});
}

Near shore(const Vector& p) {
    return house(turned(p - Vector{-0.35f, 0, 0.2f}, 15), STRAW)
        .orElse(house(turned(p - Vector{0.75f, 0, 0.55f}, -25), RED));
}

Near pier(const Vector& p) {
    const float planks = std::max(
        box(p - Vector{0, 0.16f, 0}, {0.16f, 0.03f, 1.1f}), -(std::abs(std::remainder(p.z, 0.12f)) - 0.008f) * 0.8f);
    const Vector q{std::abs(p.x) - 0.15f, p.y, std::remainder(p.z, 0.5f)};
    const float posts = std::max(column(q, 0.035f, 0.035f, -0.4f, 0.34f), std::abs(p.z) - 1.1f);
    return Near{planks, WOOD}.orElse({posts, WOOD}).orElse(boat(turned(p - Vector{0.75f, -0.02f, -0.6f}, 20)));
}

Near watch(const Vector& p) {
    return battlements(p, 0.36f, 1.35f, STONE)
        .orElse(flag(p, 1.35f, RED))
        .orElse({ball(p - Vector{-0.1f, 1.5f, -0.1f}, 0.12f), GOLD, true})
        .orElse({box(p - Vector{0, 0.18f, -0.36f}, {0.1f, 0.2f, 0.04f}), DARK});
}

/// Leads along x.
Near bridge(const Vector& p) {
    const float rise = 0.16f * (1 - p.x * p.x);
    const float body = box(p - Vector{0, rise - 0.14f, 0}, {1.15f, 0.3f, 0.24f});
    const float x = std::abs(p.x) - 0.45f;
    const float arches = std::hypot(x, p.y + 0.34f) - 0.36f;
    const float rail = std::max(box({p.x, p.y - rise - 0.2f, std::abs(p.z) - 0.22f}, {1.15f, 0.07f, 0.035f}), -1.0f);
    return Near{std::max(body, -arches) * 0.9f, STONE}.orElse({rail * 0.9f, STONE});
}

Near gate(const Vector& p) {
    const Vector side{std::abs(p.x) - 0.72f, p.y, p.z};
    const float wall = std::max(box(p - Vector{0, 0.62f, 0}, {0.7f, 0.66f, 0.16f}),
        -std::max(std::hypot(p.x, std::max(0.0f, p.y - 0.6f)) - 0.34f, std::abs(p.z) - 0.3f));
    return battlements(side, 0.3f, 1.5f, STONE)
        .orElse({column(side, 0.33f, 0, 1.55f, 2.3f), BLUE})
        .orElse({ball(side - Vector{0, 2.32f, 0}, 0.05f), GOLD})
        .orElse({wall, STONE})
        .orElse({box(p - Vector{0, 0.5f, 0.05f}, {0.36f, 0.5f, 0.03f}), 0xFFB040, true})
        .orElse(
            {std::max(box({std::remainder(p.x, 0.17f), p.y - 0.5f, p.z}, {0.018f, 0.5f, 0.02f}), std::abs(p.x) - 0.4f),
                DARK});
}

Near mill(const Vector& p) {
    Near near = Near{column(p, 0.42f, 0.28f, 0, 1.15f), PLASTER}
                    .orElse({column(p, 0.36f, 0, 1.12f, 1.65f), RED})
                    .orElse({box(p - Vector{0, 0.2f, -0.4f}, {0.09f, 0.2f, 0.05f}), WOOD});
    const Vector hub = p - Vector{0, 1.15f, -0.42f};
    for (const float degrees : {20.0f, 110.0f, 200.0f, 290.0f}) {
        const float angle = degrees * std::numbers::pi_v<float> / 180;
        const Vector q{hub.x * std::cos(angle) + hub.y * std::sin(angle),
            hub.y * std::cos(angle) - hub.x * std::sin(angle), hub.z};
        near = near.orElse({box(q - Vector{0, 0.45f, 0}, {0.022f, 0.48f, 0.02f}), WOOD})
                   .orElse({box(q - Vector{0.09f, 0.55f, 0}, {0.08f, 0.34f, 0.01f}), SAIL});
    }
    return near;
}

Near grove(const Vector& p) {
    const float rough = 0.05f * std::sin(p.x * 17) * std::sin(p.y * 19) * std::sin(p.z * 15);
    Near near{column(p, 0.2f, 0.1f, 0, 1.0f), WOOD};
    for (const auto& [x, y, z, radius] : {std::array{0.0f, 1.5f, 0.0f, 0.5f}, {-0.45f, 1.15f, 0.0f, 0.38f},
             {0.45f, 1.2f, 0.1f, 0.4f}, {0.1f, 1.1f, -0.35f, 0.34f}})
        near = near.orElse({(ball(p - Vector{x, y, z}, radius) + rough) * 0.7f, LEAVES});
    for (const auto& [x, y, z] : {std::array{-0.5f, 0.75f, -0.4f}, {0.35f, 0.7f, -0.5f}, {0.65f, 0.95f, -0.3f}})
        near = near.orElse({ball(p - Vector{x, y, z}, 0.055f), 0xB8FF90, true});
    return near;
}

Near quarry(const Vector& p) {
    Near near{box(turned(p - Vector{-0.3f, 0.3f, 0.25f}, 20), {0.42f, 0.42f, 0.34f}), STONE};
    near = near.orElse({box(turned(p - Vector{0.42f, 0.18f, 0.05f}, -15), {0.28f, 0.24f, 0.26f}), STONE})
               .orElse({box(turned(p - Vector{-0.25f, 0.85f, 0.25f}, 45), {0.22f, 0.2f, 0.2f}), DARK_STONE})
               .orElse({box(turned(p - Vector{0.1f, 0.1f, -0.5f}, 35), {0.17f, 0.14f, 0.15f}), DARK_STONE});
    // The crane.
    const Vector q = p - Vector{0.8f, 0, 0.35f};
    return near.orElse({column(q, 0.05f, 0.05f, 0, 1.5f), WOOD})
        .orElse({box(q - Vector{-0.35f, 1.45f, 0}, {0.55f, 0.045f, 0.045f}), WOOD})
        .orElse({box(q - Vector{-0.82f, 1.15f, 0}, {0.012f, 0.3f, 0.012f}), DARK})
        .orElse({box(q - Vector{-0.82f, 0.8f, 0}, {0.12f, 0.1f, 0.12f}), STONE});
}

Near lighthouse(const Vector& p) {
    const bool isRed = int(std::floor(p.y / 0.34f)) % 2 == 1;
    return Near{column(p, 0.34f, 0.2f, 0, 1.7f), isRed ? RED : SAIL}
        .orElse({column(p, 0.3f, 0.3f, 1.68f, 1.76f), DARK_STONE})
        .orElse({column(p, 0.15f, 0.15f, 1.74f, 2.02f), 0x90FFC0, true})
        .orElse({column(p, 0.24f, 0, 2.0f, 2.3f), RED})
        .orElse(house(turned(p - Vector{0.65f, 0, 0.25f}, -20), RED));
}

/// Round at its top, and so deep along z.
float arch(const Vector& p, float halfWidth, float height, float depth) {
    return std::max({std::hypot(p.x, std::max(0.0f, p.y - height)) - halfWidth, -p.y, std::abs(p.z) - depth});
}

Near fortress(const Vector& p) {
    constexpr uint32_t NIGHT = 0x6E6288, ROOF = 0x7A3AA0, FIRE = 0xFFB050;
    const Vector keep = p - Vector{0, 0, 0.1f};
    const Vector door = p - Vector{0, 0, -0.42f};
    const Vector side{std::abs(p.x) - 0.85f, p.y, p.z + 0.15f};
    const Vector slit{std::abs(p.x) - 0.42f, p.y - 0.42f, p.z + 0.4f};
    const float bars = std::min(std::abs(std::remainder(door.x, 0.1f)), std::abs(std::remainder(door.y, 0.14f)));
    return battlements(keep, 0.42f, 1.9f, NIGHT)
        .orElse({column(keep, 0.46f, 0, 1.98f, 3.0f), ROOF})
        .orElse({ball(keep - Vector{0, 3.0f, 0}, 0.06f), GOLD})
        .orElse({arch(keep - Vector{0, 1.28f, -0.39f}, 0.075f, 0.2f, 0.03f), FIRE, true})
        .orElse({arch(keep - Vector{0, 1.0f, -0.41f}, 0.035f, 0.1f, 0.03f), FIRE, true})
        .orElse({box(p - Vector{0, 0.35f, -0.1f}, {0.85f, 0.4f, 0.3f}), NIGHT})
        .orElse({std::max(box(p - Vector{0, 0.79f, -0.38f}, {0.85f, 0.06f, 0.04f}),
                     0.035f - std::abs(std::remainder(p.x, 0.17f))),
            NIGHT})
        .orElse({arch(door, 0.23f, 0.3f, 0.03f), DARK_STONE})
        .orElse({arch(door - Vector{0, 0, -0.02f}, 0.17f, 0.3f, 0.03f), FIRE, true})
        .orElse({std::max(arch(door - Vector{0, 0, -0.05f}, 0.17f, 0.3f, 0.02f), bars - 0.016f), DARK})
        .orElse({arch(slit, 0.035f, 0.12f, 0.03f), FIRE, true})
        .orElse(battlements(side, 0.26f, 1.15f, NIGHT))
        .orElse({column(side, 0.3f, 0, 1.2f, 1.95f), ROOF})
        .orElse({ball(side - Vector{0, 1.96f, 0}, 0.045f), GOLD})
        .orElse({arch(side - Vector{0, 0.72f, -0.25f}, 0.04f, 0.14f, 0.03f), FIRE, true});
}

const std::map<std::string, Thing> THINGS{{"shore", shore}, {"pier", pier}, {"watch", watch}, {"bridge", bridge},
    {"gate", gate}, {"mill", mill}, {"grove", grove}, {"quarry", quarry}, {"lighthouse", lighthouse}, {"boat", boat},
    {"fortress", fortress}};

// --- Where things lie ---

/// Sees as the landscape's painter does.
class Eye {
public:
    explicit Eye(const Landscape& land)
        : _land(land), forward((land.target - land.eye).whole()), right(Vector{0, 1, 0}.cross(forward).whole()),
          up(forward.cross(right)), _half(float(land.height) / 2) {}

    /// What is seen there, if it lies at this height.
    Vector find(float x, float y, float height) const {
        const Vector ray =
            right * ((x - float(_land.width) / 2) / _half) + up * ((_half - y) / _half) + forward * _land.zoom;
        return _land.eye + ray * ((height - _land.eye.y) / ray.y);
    }
    Vector place(const Vector& point) const {
        const Vector way = point - _land.eye;
        const float ahead = way.dot(forward);
        return {float(_land.width) / 2 + way.dot(right) / ahead * _land.zoom * _half,
            _half - way.dot(up) / ahead * _land.zoom * _half, ahead};
    }
    /// Of one unit at that place, in pixels.
    float scale(const Vector& point) const { return _land.zoom * _half / (point - _land.eye).dot(forward); }

private:
    const Landscape& _land;

public:
    const Vector forward;
    const Vector right;
    const Vector up;

private:
    float _half;
};

struct Stop {
    Vector place;
    std::string thing;
};

/// Runs from stop to stop, from west to east.
class Road {
public:
    explicit Road(std::vector<Stop> stops) : _stops(std::move(stops)) {}

    const std::vector<Stop>& stops() const { return _stops; }
    float west() const { return _stops.front().place.x; }
    float east() const { return _stops.back().place.x; }
    /// How far in the north it runs there.
    float at(float x) const {
        for (size_t i = 1; i < _stops.size(); ++i)
            if (const Vector& from = _stops[i - 1].place, &to = _stops[i].place; x < to.x)
                return from.z + (to.z - from.z) * smooth(from.x, to.x, x);
        return _stops.back().place.z;
    }
    float distance(float x, float z) const {
        return std::hypot(std::max({west() - x, x - east(), 0.0f}), (z - at(x)) * 0.85f);
    }
    /// 1 in the bay of a pier.
    float bay(float x, float z) const {
        float bay = 0;
        for (const auto& stop : _stops)
            if (stop.thing == "pier")
                bay = std::max(bay, smooth(1.6f, 1.0f,
                                        std::hypot((x - stop.place.x - 1.4f) * 0.7f, // Open to the sea.
                                            std::max(0.0f, z - stop.place.z + PIER_AWAY + 1))));
        return bay;
    }
    /// 1 in the middle of the river below a bridge.
    float river(float x, float z) const {
        float river = 0;
        for (const auto& stop : _stops)
            if (stop.thing == "bridge")
                river = std::max(
                    river, smooth(1.0f, 0.45f,
                               std::abs(x - stop.place.x - BRIDGE_AHEAD - 0.5f * std::sin((z - stop.place.z) * 0.9f))));
        return river;
    }

    static constexpr float BRIDGE_AHEAD = 1.5f; ///< Of its stop.
    static constexpr float PIER_AWAY = 1.7f;    ///< To the south.

private:
    std::vector<Stop> _stops;
};

// --- The painter ---

/// One thing, as large as it is seen from there, with its shadow on the ground.
void build(Picture& map, const Landscape& land, const Eye& eye, const Thing& thing, const Vector& place, float size) {
    const float scale = eye.scale(place) * size;
    const Vector foot = eye.place(place);
    const Vector sun = land.sun.whole();
    const int reachX = int(scale * 3.2f); // Long shadows fall to the side.
    const int reachUp = int(scale * 2.6f);
    const int reachDown = int(scale * 1.3f);
    const auto follow = [&](Vector from, const Vector& direction, Near& hit) {
        float way = 0;
        for (int i = 0; i < 90 && way < 9; ++i) {
            hit = thing(from + direction * way);
            if (hit.distance < 0.004f)
                return way;
            way += hit.distance * 0.85f;
        }
        return 9.0f;
    };
    const auto colourAt = [&](float x, float y) -> Colour {
        Near hit{0, 0};
        const Vector onPlane = eye.right * (x / scale) + eye.up * (-y / scale);
        const Vector from = onPlane - eye.forward * 4;
        const float way = follow(from, eye.forward, hit);
        const float ground = -from.y / eye.forward.y;
        if (way >= 9 || way > ground + 0.3f) {
            Near shade{0, 0};
            const bool isShaded = follow(from + eye.forward * ground + sun * 0.05f, sun, shade) < 9;
            return isShaded ? rgb(0x0A1030) * 0.5f : Colour{};
        }
        const Vector p = from + eye.forward * way;
        constexpr float STEP = 0.01f;
        const auto slope = [&](const Vector& d) { return thing(p + d * STEP).distance - thing(p - d * STEP).distance; };
        const Vector normal = Vector{slope({1, 0, 0}), slope({0, 1, 0}), slope({0, 0, 1})}.whole();
        const Colour stuff = rgb(hit.colour);
        if (hit.isShining)
            return stuff.lit(1.15f);
        Near other{0, 0};
        const bool isLit = follow(p + normal * 0.03f, sun, other) >= 9;
        const float grain = 0.86f + 0.28f * clouds(p.x * 9 + p.z * 5, p.y * 11, 3, 7);
        const float light = 0.42f + 0.2f * normal.y + (isLit ? 0.78f * std::max(0.0f, normal.dot(sun)) : 0.0f);
        const Colour lit = stuff.lit(light * grain);
        return {lit.r * (isLit ? 1.04f : 0.92f), lit.g, lit.b * (isLit ? 0.94f : 1.12f), 1};
    };
    Picture picture(2 * reachX, reachUp + reachDown);
    constexpr int SAMPLES = 3;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            Colour sum;
            for (int i = 0; i < SAMPLES * SAMPLES; ++i) {
                const Colour one = colourAt(float(x - reachX) + (float(i % SAMPLES) + 0.5f) / SAMPLES,
                    float(y - reachUp) + (float(i / SAMPLES) + 0.5f) / SAMPLES);
                sum += {std::min(one.r, 1.0f), std::min(one.g, 1.0f), std::min(one.b, 1.0f), one.a};
            }
            picture.at(x, y) = sum * (1.0f / (SAMPLES * SAMPLES));
        }
    map.draw(picture, int(foot.x) - reachX, int(foot.y) - reachUp);
}

/// Trodden into the ground, and not over water.
void tread(Picture& map, const Landscape& land, const Eye& eye, const Road& road) {
    const Mask trodden = Mask::drawn(map.width(), map.height(), [&](cairo_t* cairo) {
        cairo_set_line_cap(cairo, CAIRO_LINE_CAP_ROUND);
        for (float x = road.west(); x < road.east(); x += 0.02f) {
            const float z = road.at(x) + 0.1f * std::sin(x * 5);
            const float height = land.ground(x, z);
            if (height < 0.06f)
                continue;
            const Vector seen = eye.place({x, height, z});
            cairo_arc(cairo, double(seen.x), double(seen.y), double(eye.scale({x, height, z}) * 0.085f), 0,
                2 * std::numbers::pi);
            cairo_fill(cairo);
        }
    });
    const Mask edge = trodden.grown(1.5f).without(trodden).blurred(1);
    for (int y = 0; y < map.height(); ++y)
        for (int x = 0; x < map.width(); ++x) {
            const float worn = clouds(float(x) / 9, float(y) / 5, 3, 11);
            const float there = std::min(1.0f, trodden.at(x, y) * (0.55f + 0.7f * worn));
            map.at(x, y) = mix(map.at(x, y), rgb(0xE9CB92).lit(0.74f + 0.4f * worn), there * 0.92f);
            map.at(x, y) = mix(map.at(x, y), rgb(0x3A2A1A), edge.at(x, y) * 0.4f);
        }
}

/// What stands along the road from the shore to the summit, by its place on the map, and boats.
constexpr std::tuple<int, int, const char*> SIGHTS[]{{300, 820, "shore"}, {740, 660, "pier"}, {1220, 800, "watch"},
    {1700, 580, "bridge"}, {2220, 440, "gate"}, {2860, 700, "mill"}, {3360, 560, "grove"}, {3860, 780, "quarry"},
    {4360, 620, "lighthouse"}, {4840, 420, "fortress"}, {150, 420, "boat"}, {850, 300, "boat"}, {2000, 960, "boat"},
    {2780, 180, "boat"}, {4560, 950, "boat"}};

Picture paintJourney() {
    constexpr int SEED = 3;
    Landscape land;
    land.width = 5200;
    land.height = int(MAP_HEIGHT);
    // From afar, so that both ends are seen from above and not from the side.
    land.eye = {0, 30, -38.6f};
    land.target = {0, 0, 0.6f};
    land.zoom = 9;
    land.waterLevel = 0;
    land.snowLevel = 2.6f;
    land.nearExtent = 30;
    land.extent = 60;
    land.hasCastle = false;
    const Eye eye(land);

    std::vector<Stop> stops;
    std::vector<Stop> others;
    for (const auto& [x, y, thing] : SIGHTS) {
        const bool isAtSea = std::string_view(thing) == "boat";
        (isAtSea ? others : stops).push_back({eye.find(float(x), float(y), isAtSea ? 0 : ROAD_LEVEL), thing});
    }
    const Road road(stops);

    land.ground = [road](float x, float z) {
        const float away = road.distance(x, z);
        const float north = z - road.at(x);
        const float rough = clouds(x * 0.7f, z * 0.7f, 6, SEED) - 0.5f;
        float height = -0.6f + 0.95f * smooth(4.4f, 2.2f, away + rough * 4.5f);
        // Other islands; what is high stands where it hides nothing.
        height = std::max(height,
            -0.7f + 1.1f * smooth(0.52f, 0.66f, clouds(x * 0.22f, z * 0.22f, 6, SEED + 5)) * smooth(4.0f, 6.0f, away));
        const float hill = smooth(1.1f, 3.8f, north + rough) * smooth(-0.1f, 0.5f, height);
        height += hill * 2.4f * crests(x * 0.3f, z * 0.3f, 8, SEED + 9) + 0.18f * rough * smooth(0.5f, 1.5f, away);
        const float level = smooth(1.0f, 0.4f, away);
        height = height * (1 - level) + ROAD_LEVEL * level;
        return height - 0.95f * std::max(road.river(x, z) * smooth(1.2f, 0.5f, height), road.bay(x, z));
    };
    land.woods = [road, ground = land.ground](float x, float z) {
        const float height = ground(x, z);
        const float wood = smooth(0.46f, 0.54f, clouds(x * 0.8f, z * 0.8f, 3, SEED + 3)) *
                           smooth(0.12f, 0.22f, height) * smooth(1.9f, 1.3f, height) *
                           smooth(0.35f, 0.6f, road.distance(x, z));
        return wood > 0.05f ? wood * trees(x, z, SEED + 4, {0.2f, 0.3f, 0.6}) : 0.0f;
    };
    land.sun = {-0.62f, 0.66f, -0.42f};
    land.sunlight = light(0xFFE2AC, 3.0f);
    land.shade = light(0x6C94E8, 0.5f);
    land.zenith = light(0x1B5CC8, 0.9f);
    land.horizon = light(0x9CD8F4, 0.8f);
    land.mistColour = light(0x8CC4EC, 0.75f);
    land.mist = 0.002f;
    land.grass = light(0x5E8A34);
    land.rock = light(0x96867E);
    land.contrast = 1.1f;
    land.richness = 1.08f;
    land.bloom = 0.1f;
    Picture map = land.paint();
    tread(map, land, eye, road);

    stops.insert(stops.end(), others.begin(), others.end());
    // From the north to the south, so that what is nearer stands before what is farther.
    std::ranges::sort(stops, {}, [](const Stop& stop) { return -stop.place.z; });
    for (const auto& stop : stops) {
        Vector place = stop.place + Vector{0.2f, 0, 1.25f}; // Behind the mark that the game sets.
        if (stop.thing == "bridge") {
            place = {stop.place.x + Road::BRIDGE_AHEAD, 0.2f, road.at(stop.place.x + Road::BRIDGE_AHEAD)};
        } else if (stop.thing == "pier") {
            place = stop.place + Vector{1.2f, -ROAD_LEVEL, -Road::PIER_AWAY};
        } else if (stop.thing == "boat") {
            place = stop.place;
        } else {
            place.y = land.ground(place.x, place.z);
        }
        build(map, land, eye, THINGS.at(stop.thing), place, 0.95f);
    }
    return map;
}

/// journey LEFT WIDTH: this part of the map. All parts come from one painting, and join.
Picture journey(const Words& words) {
    static const Picture WHOLE = paintJourney();
    return WHOLE.part(words.number(0), 0, words.number(1), WHOLE.height());
}

} // namespace

void addJourneys(Recipes& recipes) {
    recipes["journey"] = {journey};
}

} // namespace sandbox::content
