#include "corelib/MathUtils.h"

#include "platform/Random.h"

#include <cmath>

namespace corelib {

double MathUtils::floatRound(double value, double places) {
    const double unit = std::pow(10, places);
    return std::isnan(value) || std::isnan(places) ? value : std::floor(value * unit + 0.5) / unit;
}

double MathUtils::floatFloor(double value, double places) {
    const double unit = std::pow(10, places);
    return std::isnan(value) || std::isnan(places) ? value : std::floor(value * unit) / unit;
}

double MathUtils::randRange(double min, double max) {
    return std::floor(random() * (max - min + 1)) + min;
}

double MathUtils::random() {
    return platform::Random::real();
}

} // namespace corelib
