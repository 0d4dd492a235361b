/*
 * Paints a landscape by following rays through a canvas twice as wide and high as the picture.
 * Landscape::paint() builds a Painter, whose Ground first measures the terrain on grids; look()
 * then asks trace() for the nearest of ground, water and castle, colours that place and lays mist
 * over it. The results stay unbounded light until glow and sunbeams have been made from them;
 * developed() turns them into colours, and the brush goes over these strip by strip. The Painter
 * is only read while rows run on several threads.
 */
#include "sandbox/content/paint/Landscape.h"

#include "sandbox/content/paint/Noise.h"

#include <atomic>
#include <cmath>
#include <numbers>
#include <thread>

namespace sandbox::content {

float Vector::length() const {
    return std::sqrt(dot(*this));
}

namespace {

// Where rays give up. As a distance it also means "nothing was hit", and callers compare with it.
constexpr float FAR = 90;
constexpr float PI = std::numbers::pi_v<float>;

Light mix(const Light& a, const Light& b, float t) {
    return a * (1 - t) + b * t;
}

Light times(const Light& a, const Light& b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

/// Runs over all rows of a picture on a few threads.
void forRows(int height, const std::function<void(int)>& row) {
    // Each thread takes the next free row, so slow rows don't hold up a fixed share. Rows run at
    // the same time and in no fixed order: a row may write only what no other row touches, and
    // must not throw, for an exception that leaves a thread ends the program.
    std::atomic<int> next = 0;
    const auto run = [&] {
        for (int y; (y = next++) < height;)
            row(y);
    };
    std::vector<std::thread> threads;
    for (int i = 0; i < 3; ++i)
        threads.emplace_back(run);
    // The calling thread works too, so four run in all.
    run();
    for (auto& thread : threads)
        thread.join();
}

/// Heights measured once on a grid: a ray asks for them a hundred times.
class Grid {
public:
    Grid(int side, float extent, const std::function<float(float, float)>& height)
        : _side(side), _extent(extent), _heights(size_t(side) * size_t(side)) {
        forRows(side, [&](int row) {
            for (int column = 0; column < side; ++column)
                _heights[size_t(row) * size_t(side) + size_t(column)] = height(place(column), place(row));
        });
    }

    bool reaches(float x, float z) const { return std::abs(x) < _extent && std::abs(z) < _extent; }
    float highest() const { return *std::ranges::max_element(_heights); }

    float at(float x, float z) const {
        const float last = float(_side) - 1;
        // Stays just short of the last column, because the mixing below also reads the next one:
        // with 2048 columns the highest value is 2046.999, and its neighbour 2047 still exists.
        // The same holds for rows.
        const float column = std::clamp((x + _extent) / (2 * _extent) * last, 0.0f, last - 0.001f);
        const float row = std::clamp((z + _extent) / (2 * _extent) * last, 0.0f, last - 0.001f);
        const float u = column - std::floor(column);
        const float v = row - std::floor(row);
        const float* height = &_heights[size_t(row) * size_t(_side) + size_t(column)];
        const float* below = height + _side;
        return (height[0] * (1 - u) + height[1] * u) * (1 - v) + (below[0] * (1 - u) + below[1] * u) * v;
    }

private:
    // The inverse of the mapping in at(): index 0 lies at -extent, the last one at +extent.
    float place(int index) const { return (float(index) / float(_side - 1) * 2 - 1) * _extent; }

    int _side;
    float _extent;
    std::vector<float> _heights;
};

// The terrain as rays see it, trees included. Both height grids have the same number of samples,
// so the one with the smaller extent is finer; at() prefers the near grid and falls back to the
// far one outside it. Tree heights are also kept alone, so that groundColour() can tell a wood
// from bare ground.
class Ground {
public:
    explicit Ground(const Landscape& land)
        : _far(sideFor(land), land.extent,
              [&](float x, float z) { return land.ground(x, z) + treeAt(land, x, z) * 0.7f; }),
          _near(
              sideFor(land), land.nearExtent, [&](float x, float z) { return land.ground(x, z) + treeAt(land, x, z); }),
          _trees(sideFor(land), land.nearExtent, [&](float x, float z) { return treeAt(land, x, z); }),
          _highest(std::max(_far.highest(), _near.highest())) {}

    float highest() const { return _highest; }
    float at(float x, float z) const { return _near.reaches(x, z) ? _near.at(x, z) : _far.at(x, z); }
    float tree(float x, float z) const { return _trees.reaches(x, z) ? _trees.at(x, z) : 0; }
    // From the height differences to both sides. Level ground gives straight up; ground that rises
    // towards +x leans the normal towards -x. A larger step smooths small bumps away.
    Vector normal(float x, float z, float step) const {
        return Vector{at(x - step, z) - at(x + step, z), 2 * step, at(x, z - step) - at(x, z + step)}.whole();
    }

private:
    /// As fine as the picture can show.
    static int sideFor(const Landscape& land) { return std::min(2048, land.width); }
    static float treeAt(const Landscape& land, float x, float z) { return land.woods ? land.woods(x, z) : 0; }

    Grid _far;
    Grid _near;
    Grid _trees;
    // Has to stay below the grids: members are initialised in the order of their declaration, and
    // this one reads both.
    float _highest;
};

// --- The castle, in its own measure: the courtyard is 1 to each side ---

enum class Stuff { STONE, ROOF, GOLD };

// The distance to a solid, negative inside it, and what it is made of. orElse() joins two solids
// by keeping the nearer; at equal distance the first stays.
struct Near {
    float distance;
    Stuff stuff;

    Near orElse(const Near& other) const { return other.distance < distance ? other : *this; }
};

// Outside, the distance to the nearest point of the box; inside, minus the way to the nearest
// face. With half sizes of 1, the point (3, 0, 0) gives 2 and (0.5, 0, 0) gives -0.5.
float box(const Vector& p, const Vector& half) {
    const Vector d{std::abs(p.x) - half.x, std::abs(p.y) - half.y, std::abs(p.z) - half.z};
    const Vector out{std::max(d.x, 0.0f), std::max(d.y, 0.0f), std::max(d.z, 0.0f)};
    return out.length() + std::min(std::max({d.x, d.y, d.z}), 0.0f);
}

// The same for an upright cylinder around the y axis, between two heights.
float column(const Vector& p, float radius, float from, float to) {
    const float side = std::hypot(p.x, p.z) - radius;
    const float end = std::max(from - p.y, p.y - to);
    return std::hypot(std::max(side, 0.0f), std::max(end, 0.0f)) + std::min(std::max(side, end), 0.0f);
}

/// Narrows from its foot to a point; a lower bound of the distance is enough.
float spire(const Vector& p, float radius, float from, float to) {
    const float slope = radius / (to - from);
    // The gap is measured level, but the side slants; the root turns it into the distance at a
    // right angle to the side.
    const float side = (std::hypot(p.x, p.z) - (to - p.y) * slope) / std::sqrt(1 + slope * slope);
    return std::max(side, from - p.y);
}

Near tower(const Vector& place, float x, float z, float radius, float height) {
    const Vector p{place.x - x, place.y, place.z - z};
    const float shaft = column(p, radius, -2, height);
    const float crown = column(p, radius * 1.22f, height - radius * 0.9f, height);
    // Battlements: gaps all around the crown.
    const float angle = std::atan2(p.z, p.x) * 8 / (2 * PI);
    // The angle counts eighths of a turn. Within a quarter of a whole number there is a gap, so
    // eight gaps and eight teeth of 22.5 degrees each take turns. In a gap the column of teeth has
    // no height.
    const float tooth = std::abs(angle - std::round(angle)) > 0.25f ? 1.0f : 0.0f;
    const float teeth = column(p, radius * 1.22f, height, height + radius * 0.35f * tooth);
    const float roof = spire(p, radius * 1.12f, height + radius * 0.1f, height + radius * 3.6f);
    const float tip = Vector{p.x, p.y - height - radius * 3.65f, p.z}.length() - radius * 0.14f;
    return Near{std::min({shaft, crown, teeth}), Stuff::STONE}.orElse({roof, Stuff::ROOF}).orElse({tip, Stuff::GOLD});
}

Near castleAt(const Vector& p) {
    // Taking the larger of one solid and the negative of another cuts the second out of the first.
    // This leaves walls 0.08 thick, with their tops at 0.35 and the floor at 0.05.
    const float yard = std::max(
        box({p.x, p.y + 0.8f, p.z}, {0.92f, 1.15f, 0.82f}), -box({p.x, p.y - 0.6f, p.z}, {0.84f, 0.55f, 0.74f}));
    const float teeth = std::max(
        box({p.x, p.y - 0.39f, p.z}, {0.92f, 0.05f, 0.82f}), -box({p.x, p.y - 0.39f, p.z}, {0.84f, 0.2f, 0.74f}));
    // Negative only where both x and z lie within 0.035 of a multiple of 0.14. Negated below, it
    // cuts these squares out of the rim on the wall.
    const float gaps =
        std::max(std::abs(std::remainder(p.x, 0.14f)) - 0.035f, std::abs(std::remainder(p.z, 0.14f)) - 0.035f);
    Near near{std::min(yard, std::max(teeth, -gaps)), Stuff::STONE};
    // The hall ends at 0.35 + 0.75 = 1.1 and its roof begins at 1.08, so no slit shows between
    // them.
    near = near.orElse({box({p.x - 0.05f, p.y - 0.35f, p.z - 0.12f}, {0.42f, 0.75f, 0.34f}), Stuff::STONE});
    // The hall's roof: a ridge along x.
    const float ridge = std::max(
        {(std::abs(p.z - 0.12f) * 0.85f + (p.y - 1.1f) * 0.52f - 0.33f), 1.08f - p.y, std::abs(p.x - 0.05f) - 0.45f});
    near = near.orElse({ridge, Stuff::ROOF});
    // Place, radius and height of each tower; the first four stand at the corners of the yard.
    for (const auto& [x, z, radius, height] : {std::array{-0.92f, -0.82f, 0.19f, 0.75f}, {0.92f, -0.82f, 0.20f, 0.95f},
             {0.92f, 0.82f, 0.17f, 0.9f}, {-0.92f, 0.82f, 0.17f, 1.15f}, {-0.42f, 0.0f, 0.21f, 1.75f},
             {0.5f, 0.28f, 0.17f, 1.45f}, {0.08f, 0.48f, 0.24f, 2.35f}, {0.2f, -0.32f, 0.11f, 1.4f}})
        near = near.orElse(tower(p, x, z, radius, height));
    return near;
}

// --- The painter ---

class Painter {
public:
    // Keeps a reference to the landscape, which must outlive the painter. The eye must not look
    // straight up or down: the cross product with the upward axis would be zero and leave no
    // direction for "right".
    explicit Painter(const Landscape& land) : _land(land), _ground(land), _sun(land.sun.whole()) {
        _forward = (land.target - land.eye).whole();
        _right = Vector{0, 1, 0}.cross(_forward).whole();
        _up = _forward.cross(_right);
    }

    Light seen(float x, float y) const { return look(_land.eye, ray(x, y), true); }
    /// Where in the picture a direction lies; false when it is behind us.
    bool place(const Vector& direction, float& x, float& y) const {
        // The inverse of ray(). Both x and y are written in any case, but mean something only when
        // the answer is true.
        const float ahead = direction.dot(_forward);
        const float half = float(_land.height) / 2;
        x = float(_land.width) / 2 + direction.dot(_right) / ahead * _land.zoom * half;
        y = half - direction.dot(_up) / ahead * _land.zoom * half;
        return ahead > 0.1f;
    }

private:
    struct Hit {
        float distance = FAR;
        enum { SKY, GROUND, WATER, CASTLE } what = SKY;
    };

    Vector ray(float x, float y) const {
        // Both axes are measured in half heights, so pixels stay square and a wider picture sees
        // more to the sides. A larger zoom narrows the view.
        const float half = float(_land.height) / 2;
        return (_right * ((x - float(_land.width) / 2) / half) + _up * ((half - y) / half) + _forward * _land.zoom)
            .whole();
    }

    // Distances found in this measure have to be multiplied by castleSize again before a ray may
    // use them.
    Vector inCastle(const Vector& p) const { return (p - _land.castle) * (1 / _land.castleSize); }

    float castleHit(const Vector& from, const Vector& direction, float most) const {
        if (!_land.hasCastle)
            return FAR;
        // Only rays that come near it are followed.
        const Vector toMiddle = _land.castle + Vector{0, _land.castleSize, 0} - from;
        const float along = toMiddle.dot(direction);
        const float radius = 2.6f * _land.castleSize;
        // The squared distance between the ray and the middle of a sphere around the castle; this
        // needs a direction of length 1. The sphere reaches 3.6 castle sizes up, and the tallest
        // tower ends at about 3.26.
        const float aside = toMiddle.dot(toMiddle) - along * along;
        if (aside > radius * radius || along < -radius)
            return FAR;
        // Begins where the ray enters the sphere, or at once when it starts inside.
        float t = std::max(0.0f, along - std::sqrt(radius * radius - aside));
        for (int i = 0; i < 160 && t < std::min(most, along + radius); ++i) {
            const float distance = castleAt(inCastle(from + direction * t)).distance * _land.castleSize;
            // The tolerance grows with distance, since a pixel covers more there.
            if (distance < 0.0008f * std::max(t, 0.5f))
                return t;
            // Shorter than the distance itself: next to a gap in the battlements the distance
            // doesn't know of the tooth beside it and can be too large.
            t += distance * 0.8f;
        }
        return FAR;
    }

    float groundHit(const Vector& from, const Vector& direction, float start) const {
        float t = start;
        float before = t;
        for (int i = 0; i < 400 && t < FAR; ++i) {
            const Vector p = from + direction * t;
            // A rising ray above the highest point can't meet the ground any more.
            if (p.y > _ground.highest() && direction.y > 0)
                return FAR;
            const float above = p.y - _ground.at(p.x, p.z);
            // Eight halvings then narrow the last step to a 256th.
            if (above < 0.0006f * t) {
                for (int j = 0; j < 8; ++j) { // Between the last place above and this one below.
                    const float middle = (before + t) / 2;
                    const Vector q = from + direction * middle;
                    (q.y < _ground.at(q.x, q.z) ? t : before) = middle;
                }
                return t;
            }
            before = t;
            // The height above the ground is no true distance, as a slope may rise towards the
            // ray, so only a part of it is taken. At 1 above the ground and t = 10 the step is
            // 0.4; close to the ground at least 0.04 keeps the ray moving.
            t += std::max(0.004f * t, above * 0.4f);
        }
        return FAR;
    }

    Hit trace(const Vector& from, const Vector& direction) const {
        Hit hit;
        hit.distance = groundHit(from, direction, 0.05f);
        if (hit.distance < FAR)
            hit.what = Hit::GROUND;
        // Water is a level plane, so its distance is solved directly, and only falling rays are
        // tested against it.
        if (direction.y < 0) {
            const float water = (_land.waterLevel - from.y) / direction.y;
            if (water > 0 && water < hit.distance)
                hit = {water, Hit::WATER};
        }
        // The nearest hit so far limits the search: what stands behind the ground isn't looked
        // for.
        const float castle = castleHit(from, direction, hit.distance);
        if (castle < hit.distance)
            hit = {castle, Hit::CASTLE};
        return hit;
    }

    /// How much of the sun reaches a place; soft at the edges of shadows.
    float sunAt(const Vector& place) const {
        float open = 1;
        // Starts a little away, so that a place doesn't shade itself.
        float t = 0.03f;
        for (int i = 0; i < 70 && t < 20; ++i) {
            const Vector p = place + _sun * t;
            if (p.y > _ground.highest())
                break;
            const float above = p.y - _ground.at(p.x, p.z);
            // The closer the ray passes over the ground, measured against its length, the darker:
            // 0.1 above it at t = 2 lets 14 * 0.1 / 2 = 0.7 of the sun through. The castle, asked
            // last, blocks all or nothing.
            open = std::min(open, 14 * above / t);
            if (open < 0.01f)
                return 0;
            t += std::max(0.02f + 0.02f * t, above * 0.5f);
        }
        return std::max(0.0f, open) * (castleHit(place, _sun, FAR) < FAR ? 0.0f : 1.0f);
    }

    Light sky(const Vector& direction) const {
        const float up = std::max(direction.y, 0.0f);
        const float towardsSun = std::max(0.0f, direction.dot(_sun));
        Light colour = mix(_land.horizon, _land.zenith, 1 - std::exp(-up * 4.2f));
        // A wide shimmer, a narrow one and the disc itself, which fades out between about 1.4 and
        // 2.1 degrees from its middle.
        colour = colour + _land.sunlight * (0.10f * std::pow(towardsSun, 5.0f) + 0.28f * std::pow(towardsSun, 60.0f) +
                                               7 * smooth(0.9993f, 0.9997f, towardsSun));
        if (_land.stars > 0 && up > 0.05f) {
            const float x = direction.x / direction.z * 260;
            const float y = direction.y / direction.z * 260;
            const float star = chance(int(std::floor(x)), int(std::floor(y)), 5);
            // The excess over 0.996 times 250 is the brightness, so 0.998 gives half of what 1
            // gives.
            if (star > 0.996f)
                colour = colour + Light{1, 1, 1.2f} * (_land.stars * (star - 0.996f) * 250 * up);
        }
        if (up > 0.01f) {
            // Lays the clouds on a flat ceiling, where low directions reach far. The 0.16 keeps
            // this finite: about 1.3 overhead and 8.8 near the horizon.
            const float reach = 1.5f / (up + 0.16f);
            const auto cover = [&](float dx, float dz) {
                const float x = direction.x * reach * 1.3f + dx + 4;
                const float z = direction.z * reach * 1.5f + dz;
                // One noise shifts the place at which the other is read, which curls the clouds.
                const float bent = clouds(x * 0.9f, z * 0.9f, 3, 31);
                return clouds(x + bent * 1.1f, z + bent * 0.7f, 7, 41);
            };
            const float here = cover(0, 0);
            // A second look, a little towards the sun: where the cover is thinner there, this side
            // is lit; where it is thicker, it lies in shade.
            const float towards = cover(_sun.x * 0.10f, _sun.z * 0.10f);
            // More cover lowers the threshold: a cloudCover of 0.5 puts it at 0.5.
            const float edge = 0.70f - 0.40f * _land.cloudCover;
            const float thick = smooth(edge, edge + 0.24f, here);
            const float lit = std::clamp(0.52f + (here - towards) * 4.5f - (here - edge - 0.1f) * 1.5f, 0.0f, 1.0f);
            const Light bright = mix(_land.horizon, _land.sunlight * 0.42f, 0.45f + 0.4f * towardsSun);
            const Light dark = mix(_land.shade, _land.horizon, 0.32f);
            colour = mix(colour, mix(dark, bright, lit), thick * smooth(0.01f, 0.12f, up) * 0.92f);
        }
        return colour;
    }

    Light throughMist(const Light& colour, const Vector& from, const Vector& direction, float distance) const {
        const float towardsSun = std::pow(std::max(0.0f, direction.dot(_sun)), 6.0f);
        const Light mistColour = mix(_land.mistColour, _land.sunlight * 0.34f, towardsSun * 0.6f);
        float amount = distance * _land.mist;
        if (_land.lowMist > 0) { // Thinner with height: summed up along the ray.
            constexpr float THINNING = 2.2f;
            const float floor = std::max(_land.waterLevel, 0.0f);
            // Level rays would divide by zero; a tiny slope gives nearly the same sum.
            const float slope = std::abs(direction.y) < 0.001f ? 0.001f : direction.y;
            // The density falls by the factor exp(-2.2), about 0.11, with each unit of height, and
            // this is its exact sum over the ray. The clamp keeps the exponential finite for long,
            // steep rays.
            amount += _land.lowMist * std::exp(-(from.y - floor) * THINNING) *
                      (1 - std::exp(-std::clamp(distance * slope * THINNING, -30.0f, 30.0f))) / (slope * THINNING);
        }
        return mix(colour, mistColour, 1 - std::exp(-std::min(amount, 20.0f)));
    }

    Light lit(const Light& stuff, const Vector& place, const Vector& normal, float shine = 0,
        const Vector& direction = {}) const {
        // The shadow ray starts a little off the surface, or the surface would block its own sun.
        const float sun = std::max(0.0f, normal.dot(_sun)) * sunAt(place + normal * 0.012f);
        const float fromSky =
            0.55f + 0.45f * normal.y - 0.35f * normal.x; // More of it from the left: shade has forms too.
        // Light from below: nothing for a surface that faces up, 0.175 for a wall, 0.35 for one
        // that faces down.
        const float bounced = std::max(0.0f, 0.35f - 0.35f * normal.y) * 0.5f;
        Light colour = times(stuff, _land.sunlight * sun + _land.shade * fromSky + _land.horizon * bounced * 0.6f);
        if (shine > 0 && sun > 0)
            colour = colour +
                     _land.sunlight * (shine * std::pow(std::max(0.0f, (_sun - direction).whole().dot(normal)), 30.0f));
        return colour;
    }

    Light groundColour(const Vector& p, float distance) const {
        // The step widens with distance, 0.012 close by and 0.024 at 10, so that far slopes don't
        // flicker with detail finer than a pixel.
        const Vector normal = _ground.normal(p.x, p.z, 0.012f + distance * 0.0012f);
        const float rough = clouds(p.x * 9, p.z * 9, 4, 71);
        const float patches = clouds(p.x * 1.7f, p.z * 1.7f, 3, 73);
        // The layers go on in order, each over the ones before: rock, grass where it is flat,
        // snow, sand at the shore. Height counts more than x and z in this noise, which gives the
        // rock bands.
        Light stuff = mix(_land.rock * 0.55f, _land.rock * 1.25f, clouds(p.x * 5 + p.y * 3, p.y * 14 + p.z * 2, 4, 75));
        const float flat = smooth(0.66f, 0.84f, normal.y + (rough - 0.5f) * 0.25f);
        stuff = mix(stuff, mix(_land.grass * 0.55f, _land.grass * 1.25f, patches * 0.6f + rough * 0.4f), flat);
        const float snow = smooth(_land.snowLevel - 0.25f, _land.snowLevel + 0.35f, p.y + (rough - 0.5f) * 1.1f) *
                           smooth(0.35f, 0.65f, normal.y);
        stuff = mix(stuff, light(0xF2F4FF), snow);
        const float beach = 1 - smooth(0.02f, 0.10f, p.y - _land.waterLevel + (rough - 0.5f) * 0.05f);
        stuff = mix(stuff, _land.sand, beach * smooth(0.6f, 0.9f, normal.y));
        const float tree = _ground.tree(p.x, p.z);
        const float rough2 = 0.35f * (1 - flat) + 0.12f;
        const Vector bent =
            (normal + Vector{hills(p.x * 42, p.z * 42, 81) - 0.5f, 0, hills(p.x * 42, p.z * 42, 83) - 0.5f} * rough2)
                .whole();
        if (tree > 0.004f) { // Dark between the trunks, bright at the tops.
            const float top = smooth(0.0f, 0.10f, tree);
            const Light leaves = mix(_land.grass * 0.20f, _land.grass * 1.05f, top * (0.6f + 0.6f * patches));
            return lit(leaves, p, mix(bent, Vector{0, 1, 0}, 0.25f).whole());
        }
        return lit(stuff, p, bent);
    }

    Light castleColour(const Vector& p, const Vector& direction) const {
        const Vector q = inCastle(p);
        const Near near = castleAt(q);
        constexpr float STEP = 0.006f;
        const auto slope = [&](const Vector& d) {
            // The distance grows fastest straight away from the surface, so its differences along
            // the axes give the normal.
            return castleAt(q + d * STEP).distance - castleAt(q - d * STEP).distance;
        };
        const Vector normal = Vector{slope({1, 0, 0}), slope({0, 1, 0}), slope({0, 0, 1})}.whole();
        // Some light of its own is added, so that gold still glows in the shade.
        if (near.stuff == Stuff::GOLD)
            return lit(light(0xF0C040, 1.3f), p, normal, 2, direction) + light(0xF0C040, 0.35f);
        if (near.stuff == Stuff::ROOF) {
            const float tiles = 0.78f + 0.3f * std::abs(std::sin(q.y * 60)) +
                                0.3f * (clouds(q.x * 22, q.y * 22 + q.z * 9, 3, 91) - 0.5f);
            return lit(_land.roof * tiles, p, normal, 0.25f, direction);
        }
        const float blocks =
            0.85f + 0.35f * (chance(int(std::floor(std::atan2(q.z, q.x) * 40)), int(std::floor(q.y * 22)), 93) - 0.5f) +
            0.4f * (clouds(q.x * 8, q.y * 8 + q.z * 5, 4, 95) - 0.5f);
        Light colour = lit(light(0xCDBBB4) * blocks, p, normal);
        // Windows look out of the walls, never out of battlements or floors.
        if (std::abs(normal.y) < 0.3f && q.y > 0.05f) {
            // Windows are counted along the wall: by z on walls that face x, by x on the others.
            const float along = std::abs(normal.x) > std::abs(normal.z) ? q.z : q.x;
            const float u = along / 0.105f - std::floor(along / 0.105f) - 0.5f;
            const float v = q.y / 0.23f - std::floor(q.y / 0.23f) - 0.5f;
            const float there = chance(int(std::floor(along / 0.105f)), int(std::floor(q.y / 0.23f)), 97);
            // The top is an arch: v reaches 0.24 in the middle and about 0.16 at the sides.
            const bool isWindow =
                std::abs(u) < 0.17f && v > -0.22f && v < 0.12f + 0.12f * std::sqrt(std::max(0.0f, 1 - u * u * 30));
            // One number per cell decides: up to 0.45 it stays wall, up to 0.55 the window is
            // dark, above that it is lit.
            if (isWindow && there > 0.45f)
                colour = there > 0.55f ? light(0xFFB848, 2.6f * _land.windows) + colour * 0.2f : colour * 0.25f;
        }
        return colour;
    }

    Light look(const Vector& from, const Vector& direction, bool hasMirrors) const {
        const Hit hit = trace(from, direction);
        const Vector p = from + direction * hit.distance;
        switch (hit.what) {
        case Hit::SKY:
            // The sky has no distance, so one is made up: 14 at the horizon, shrinking to 0 at a
            // height of 0.25. Far ground and sky thus meet in similar mist.
            return throughMist(sky(direction), from, direction,
                direction.y > 0.25f ? 0.0f : 14 * (0.25f - std::max(0.0f, direction.y)) * 4);
        case Hit::GROUND:
            return throughMist(groundColour(p, hit.distance), from, direction, hit.distance);
        case Hit::CASTLE:
            return throughMist(castleColour(p, direction), from, direction, hit.distance);
        case Hit::WATER:
            break;
        }
        // Waves flatten with distance, or far water would turn to noise.
        const float calm = 0.05f / (1 + hit.distance * 0.12f);
        const auto wave = [&](int seed) { return (clouds(p.x * 5 + p.z, p.z * 16, 3, seed) - 0.5f) * calm * 2; };
        const Vector normal = Vector{wave(101) * 0.6f, 1, wave(103)}.whole();
        Vector back = direction - normal * (2 * direction.dot(normal));
        // Turned upwards in any case, so the mirrored ray leaves the water and trace() doesn't
        // test it against the plane again.
        back.y = std::abs(back.y) + 0.002f;
        const float depth = std::clamp((_land.waterLevel - _ground.at(p.x, p.z)) * 2.6f, 0.0f, 1.0f);
        const Light shallow = times(light(0x5FE0D0), _land.sunlight * 0.30f + _land.shade * 0.4f);
        const Light deep = times(light(0x145A80), _land.sunlight * 0.22f + _land.shade * 0.5f);
        const Light below = mix(shallow, deep, depth);
        // Looking straight down, 5 percent is mirrored; at a flat angle nearly everything, capped
        // at 0.92 below.
        const float mirrored = 0.05f + 0.95f * std::pow(1 - std::max(0.0f, -direction.dot(normal)), 4.0f);
        // The mirrored look passes false, so mirrors never nest.
        const Light above = hasMirrors ? look(p, back.whole(), false) : sky(back.whole());
        Light colour = mix(below, above, std::clamp(mirrored, 0.0f, 0.92f));
        colour = colour + _land.sunlight * (1.4f * std::pow(std::max(0.0f, back.whole().dot(_sun)), 220.0f));
        // The limits stand in reverse on purpose: foam is full at depth 0 and gone at 0.05.
        const float foam = smooth(
            0.05f, 0.0f, _land.waterLevel - _ground.at(p.x, p.z) + (clouds(p.x * 14, p.z * 14, 3, 105) - 0.5f) * 0.04f);
        colour = mix(colour, _land.sunlight * 0.3f + _land.shade * 0.6f, foam * 0.75f);
        return throughMist(colour, from, direction, hit.distance);
    }

    const Landscape& _land;
    Ground _ground;
    Vector _sun;
    Vector _forward;
    Vector _right;
    Vector _up;
};

/// From light to colours as film does it: bright places keep their hue and never burn out.
Colour developed(const Light& light) {
    const auto curve = [](float value) {
        value = std::max(0.0f, value);
        // Steep in the dark and flat in the bright: light 1 becomes 2.54 / 3.16, about 0.80, and
        // 0.91 after the gamma of the screen.
        const float film = value * (2.51f * value + 0.03f) / (value * (2.43f * value + 0.59f) + 0.14f);
        return std::pow(std::clamp(film, 0.0f, 1.0f), 1 / 2.2f);
    };
    return {curve(light.x), curve(light.y), curve(light.z), 1};
}

/// Strokes of a broad brush: each pixel takes the colour of the calmest of the areas around it.
Picture brushed(const Picture& picture, float width) {
    const int radius = int(width);
    if (radius < 1)
        return picture;
    constexpr int SECTORS = 8;
    Picture result(picture.width(), picture.height());
    forRows(picture.height(), [&](int y) {
        for (int x = 0; x < picture.width(); ++x) {
            Colour sums[SECTORS] = {};
            Colour squares[SECTORS] = {};
            float weights[SECTORS] = {};
            for (int dy = -radius; dy <= radius; ++dy)
                for (int dx = -radius; dx <= radius; ++dx) {
                    if (dx * dx + dy * dy > radius * radius)
                        continue;
                    const Colour& pixel = picture.at(
                        std::clamp(x + dx, 0, picture.width() - 1), std::clamp(y + dy, 0, picture.height() - 1));
                    // Two signs and the longer axis make three bits, which part the disc into
                    // eight wedges. The middle pixel falls into wedge 0.
                    const int sector = (dx > 0 ? 1 : 0) | (dy > 0 ? 2 : 0) | (std::abs(dx) > std::abs(dy) ? 4 : 0);
                    sums[sector] += pixel;
                    squares[sector] += {pixel.r * pixel.r, pixel.g * pixel.g, pixel.b * pixel.b, 1};
                    weights[sector] += 1;
                }
            Colour colour;
            float total = 0;
            for (int i = 0; i < SECTORS; ++i) {
                // With a small radius some wedges hold no pixel.
                if (weights[i] == 0)
                    continue;
                const Colour mean = sums[i] * (1 / weights[i]);
                const Colour square = squares[i] * (1 / weights[i]);
                // The variance of the three channels: mean of the squares less square of the mean.
                const float unrest = std::abs(square.r - mean.r * mean.r) + std::abs(square.g - mean.g * mean.g) +
                                     std::abs(square.b - mean.b * mean.b);
                // Calm wedges win by far, yet all are mixed, so the choice doesn't jump between
                // pixels: an unrest of 0 weighs 100000, one of 0.01 about 99.
                const float weight = 1 / (1e-5f + unrest * unrest * unrest * 1e4f + unrest * 0.01f);
                colour += mean * weight;
                total += weight;
            }
            result.at(x, y) = colour * (1 / total);
        }
    });
    return result;
}

/// Light that reaches a place from the sun's direction: the mean of what is bright on the way there.
Picture sunRays(const Picture& bright, float sunX, float sunY) {
    Picture rays(bright.width(), bright.height());
    constexpr int STEPS = 48;
    forRows(bright.height(), [&](int y) {
        for (int x = 0; x < bright.width(); ++x) {
            Colour sum;
            float weight = 1;
            float total = 0;
            // A different start for each pixel breaks up the bands that 48 equal steps would show.
            const float start = chance(x, y, 7);
            for (int i = 0; i < STEPS; ++i) {
                const float t = (float(i) + start) / STEPS * 0.85f;
                // A sun outside the picture is fine: the samples then repeat the pixels at the
                // edge.
                const int sx = std::clamp(int(float(x) + (sunX - float(x)) * t), 0, bright.width() - 1);
                const int sy = std::clamp(int(float(y) + (sunY - float(y)) * t), 0, bright.height() - 1);
                sum += bright.at(sx, sy) * weight;
                total += weight;
                // Samples near the pixel count more; the last one weighs about 0.24.
                weight *= 0.97f;
            }
            rays.at(x, y) = sum * (1 / total);
        }
    });
    return rays;
}

Picture blurred(const Picture& picture, int times) {
    Picture small = picture;
    for (int i = 0; i < times; ++i)
        small = small.resized(std::max(2, small.width() / 2), std::max(2, small.height() / 2));
    // Goes back up through the same halved sizes, which smooths better than one big leap. No lower
    // limit applies here, so five times need at least 16 pixels a side.
    for (int i = times; i-- > 0;)
        small = small.resized(picture.width() >> i, picture.height() >> i);
    return small.resized(picture.width(), picture.height());
}

} // namespace

Picture Landscape::paint() const {
    // A brush leaves hard edges: without a finer canvas, shores and ridges would be stairs.
    constexpr int FINE = 2;
    // The painter refers to this copy, so it has to live as long as the painter does.
    Landscape fine = *this;
    fine.width *= FINE;
    fine.height *= FINE;
    const Painter painter(fine);
    std::vector<Light> seen(size_t(fine.width) * size_t(fine.height));
    const auto seenAt = [&](int x, int y) -> Light& { return seen[size_t(y) * size_t(fine.width) + size_t(x)]; };
    forRows(fine.height, [&](int y) {
        for (int x = 0; x < fine.width; ++x)
            seenAt(x, y) = painter.seen(float(x) + 0.5f, float(y) + 0.5f) * exposure;
    });

    constexpr int BLOCK = 4 * FINE; // What shines is soft.
    Picture bright(fine.width / BLOCK, fine.height / BLOCK);
    forRows(bright.height(), [&](int y) {
        for (int x = 0; x < bright.width(); ++x) {
            Light sum;
            for (int dy = 0; dy < BLOCK; ++dy)
                for (int dx = 0; dx < BLOCK; ++dx) {
                    const Light& one = seenAt(x * BLOCK + dx, y * BLOCK + dy);
                    const float strength = (one.x + one.y + one.z) / 3;
                    // Light below 0.55 adds nothing to the glow, light above 1.6 all of itself,
                    // each as its share of the block's mean.
                    sum = sum + one * (smooth(0.55f, 1.6f, strength) / (BLOCK * BLOCK));
                }
            // The cap keeps the sun's disc from flooding the whole picture.
            bright.at(x, y) = {std::min(sum.x, 4.0f), std::min(sum.y, 4.0f), std::min(sum.z, 4.0f), 1};
        }
    });
    Picture glow = blurred(bright, 3);
    const Picture wide = blurred(bright, 5);
    float sunX = 0;
    float sunY = 0;
    const bool isSunAhead = painter.place(sun.whole(), sunX, sunY);
    // The painter counts in fine pixels, the bright picture in blocks. Without rays or a sun
    // ahead, an empty picture lets the sum below stay the same.
    const Picture beams = rays > 0 && isSunAhead ? blurred(sunRays(bright, sunX / BLOCK, sunY / BLOCK), 1)
                                                 : Picture(bright.width(), bright.height());
    for (int y = 0; y < glow.height(); ++y)
        for (int x = 0; x < glow.width(); ++x)
            glow.at(x, y) = (glow.at(x, y) * 0.5f + wide.at(x, y) * 0.8f) * bloom + beams.at(x, y) * rays;
    glow = glow.resized(width, height);

    const auto colourAt = [&](int x, int y) -> Colour {
        const Colour& around = glow.at(x / FINE, y / FINE);
        // The glow is added as light, before the film curve, so that bright places melt together
        // instead of being cut off.
        const Colour colour = developed(seenAt(x, y) + Light{around.r, around.g, around.b});
        const float grey = colour.r * 0.3f + colour.g * 0.59f + colour.b * 0.11f;
        const auto graded = [&](float value) {
            // Richness moves a value away from its grey, contrast away from 0.5; 1 leaves either
            // unchanged.
            value = grey + (value - grey) * richness;
            return std::clamp(0.5f + (value - 0.5f) * contrast, 0.0f, 1.0f);
        };
        return {graded(colour.r), graded(colour.g), graded(colour.b), 1};
    };
    // The map is so wide that its fine canvas would take a gigabyte: only a strip of it is there at a time.
    constexpr int STRIP = 128;
    // The brush looks this many rows beyond a pixel. Each strip carries them as a border, or seams
    // would show: with brush 3, the strip at 128 is painted from row 125 up to 259.
    const int margin = int(std::ceil(brush));
    Picture picture(width, height);
    for (int top = 0; top < height; top += STRIP) {
        const int from = std::max(0, top - margin);
        const int to = std::min(height, top + STRIP + margin);
        Picture strip(fine.width, (to - from) * FINE);
        forRows(strip.height(), [&](int y) {
            for (int x = 0; x < strip.width(); ++x)
                strip.at(x, y) = colourAt(x, from * FINE + y);
        });
        strip = brushed(strip, brush * FINE).resized(width, to - from);
        // Only the strip without its border is kept; top - from is 0 for the first one, which has
        // no border above.
        picture.draw(strip.part(0, top - from, width, std::min(STRIP, height - top)), 0, top);
    }
    return picture;
}

} // namespace sandbox::content
