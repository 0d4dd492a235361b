#include "corelib/MathUtils.h"

#include <cmath>
#include <random>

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
    static std::mt19937_64 generator{std::random_device{}()};
    return double(generator() >> 11) * 0x1p-53; // A distribution may round up to 1.
}

} // namespace corelib
