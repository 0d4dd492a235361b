#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game::ui {

// For flat things that turn in space, as cards and coins do.

constexpr double radians(double degrees) {
    return degrees * std::numbers::pi / 180;
}
constexpr double degrees(double radians) {
    return radians * 180 / std::numbers::pi;
}

/// How much of the lamp it catches when it is turned so far; 1 where it is turned half towards it, with either side.
inline double glintAt(double turnedDegrees, double sizeDegrees) {
    const double fromLight = std::min(std::abs(turnedDegrees + 135), std::abs(turnedDegrees - 45));
    const double share = std::max(0.0, 1 - fromLight / sizeDegrees);
    return share * share;
}

} // namespace game::ui
