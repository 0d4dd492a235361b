#pragma once

#include <cmath>
#include <limits>

namespace platform {

/// "The whole part": cut toward zero. What is no number, or does not fit, gives 0.
inline int toInt(double value) {
    constexpr double least = std::numeric_limits<int>::min();
    constexpr double most = std::numeric_limits<int>::max();
    return std::isfinite(value) && value > least - 1 && value < most + 1 ? static_cast<int>(value) : 0;
}

/// Halves go upward: 2.5 gives 3, -2.5 gives -2.
inline int roundHalfUp(double value) {
    return toInt(std::floor(value + 0.5));
}

} // namespace platform
