#pragma once

#include "sandbox/content/paint/Picture.h"

#include <string>

namespace sandbox::content {

/// Soft pictures that figures and effects share. They are white where they are brightest, and colour at their edges.
Picture glow(int size, uint32_t colour);
Picture star(int size, uint32_t colour, int rays); ///< A glow with rays.
Picture twinkle(int size, uint32_t colour);        ///< Four points, for small ones.
Picture ring(int size, uint32_t colour);           ///< A wave that spreads.
Picture streak(int size, uint32_t colour);         ///< The way of a blade that comes down from the right.
Picture sign(const std::string& icon, int size, uint32_t colour); ///< An icon as of light.
Picture mist(int width, int height, uint32_t colour, int seed);

} // namespace sandbox::content
