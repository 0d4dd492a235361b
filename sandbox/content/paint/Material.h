#pragma once

#include "sandbox/content/paint/Mask.h"
#include "sandbox/content/paint/Picture.h"

#include <string>

namespace sandbox::content {

/// How a thing answers the light. All of the game's art is lit by one lamp: warm, from above and a little from the
/// left.
struct Material {
    Ramp ramp;         ///< From its shadows to its lights.
    float shine = 0;   ///< Strength of the highlight.
    float polish = 20; ///< How small and sharp the highlight is.
    float grain = 0;   ///< Roughness that the eye sees.
    float mirror = 0;  ///< Bands of sky and ground, as in metal.
    uint32_t glow = 0; ///< Light from below, on the side turned away from the lamp.

    /// One of the list in Material.cpp; throws for an unknown name.
    static const Material& named(const std::string& name);
};

/// The shape as a body with round edges, `edge` pixels wide.
Picture relief(const Mask& shape, const Material& material, float edge, float steepness = 1);

/// The shape in one colour, or with colours from its top to its bottom.
Picture filled(const Mask& shape, Colour colour);
Picture filled(const Mask& shape, const Ramp& fromTop);

/// What the shape darkens below it and around it.
Picture shadow(const Mask& shape, float softness, float down, float strength, uint32_t colour = 0x0B0616);

} // namespace sandbox::content
