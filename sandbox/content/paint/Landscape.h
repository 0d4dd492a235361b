#pragma once

#include "sandbox/content/paint/Picture.h"

#include <functional>

namespace sandbox::content {

struct Vector {
    float x = 0;
    float y = 0;
    float z = 0;

    Vector operator+(const Vector& o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vector operator-(const Vector& o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vector operator*(float f) const { return {x * f, y * f, z * f}; }
    float dot(const Vector& o) const { return x * o.x + y * o.y + z * o.z; }
    Vector cross(const Vector& o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    float length() const;
    Vector whole() const { return *this * (1 / length()); }
};

/// Light that may be brighter than white, before it is developed into a picture.
using Light = Vector;

inline Light light(uint32_t hex, float strength = 1) {
    const Colour colour = rgb(hex);
    return {colour.r * colour.r * strength, colour.g * colour.g * strength, colour.b * colour.b * strength};
}

/// A country with mountains, water, a castle, sun and mist, seen from one place and painted with a broad brush.
struct Landscape {
    int width = 0;
    int height = 0;

    Vector eye;
    Vector target;
    float zoom = 1.5f; ///< Half the picture's height lies this many times its length away.

    /// Height of the ground at x and z.
    std::function<float(float x, float z)> ground;
    /// Height of the trees there; 0 where none grow.
    std::function<float(float x, float z)> woods;
    float extent = 32;    ///< The country reaches so far to each side.
    float nearExtent = 7; ///< In its middle it is known in finer detail.
    float waterLevel = -100;
    float snowLevel = 100;
    Light grass = light(0x5E7A3A);
    Light rock = light(0x7A6A78);
    Light sand = light(0xD8B98A);

    bool hasCastle = true;
    Vector castle; ///< The middle of its courtyard.
    float castleSize = 1;
    Light roof = light(0x2F8FA0);
    float windows = 1; ///< How brightly they shine.

    Vector sun;
    Light sunlight = light(0xFFD9A0, 3);
    Light shade = light(0x6A78C0, 0.6f); ///< What the sky gives to places without sun.
    Light zenith = light(0x2A2A6A);
    Light horizon = light(0xFFB080);
    Light mistColour = light(0xC890A0);
    float mist = 0.02f;
    float lowMist = 0;
    float cloudCover = 0.5f;
    float stars = 0;

    float brush = 2; ///< Width of the strokes.
    float exposure = 1;
    float rays = 0;      ///< Strength of the sun's rays between things that stand in its way.
    float bloom = 0.35f; ///< How far bright places shine into their surroundings.
    float contrast = 1.1f;
    float richness = 1.15f; ///< Of the colours.

    Picture paint() const;
};

} // namespace sandbox::content
