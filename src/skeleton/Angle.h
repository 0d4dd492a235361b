#pragma once

#include <cmath>

namespace skeleton {

/// The short way round, in degrees.
inline double wrapped(double degrees) {
    return degrees - 360 * std::floor((degrees + 180) / 360);
}

} // namespace skeleton
