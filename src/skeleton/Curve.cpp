#include "skeleton/Curve.h"

#include <cmath>

namespace skeleton {

Curve::Way Curve::way(double from, double control1, double control2, double to) {
    return {to - from + 3 * (control1 - control2), 3 * (from - 2 * control1 + control2), 3 * (control1 - from), from};
}

Curve::Curve(display::Point from, display::Point control1, display::Point control2, display::Point to)
    : _x(way(from.x, control1.x, control2.x, to.x)), _y(way(from.y, control1.y, control2.y, to.y)), _endX(to.x) {}

double Curve::at(double x) const {
    constexpr int MOST_STEPS = 40;
    constexpr double PRECISION = 1e-9;
    double low = 0;
    double high = 1;
    double s = (x - _x.start) / (_endX - _x.start);
    for (int step = 0; step < MOST_STEPS; ++step) {
        const double error = _x.at(s) - x;
        if (std::abs(error) < PRECISION)
            break;
        (error > 0 ? high : low) = s;
        // Along the slope, which is there in three steps, unless the curve is too steep or too flat for it.
        const double next = s - error / _x.slope(s);
        s = next > low && next < high ? next : (low + high) / 2;
    }
    return _y.at(s);
}

} // namespace skeleton
