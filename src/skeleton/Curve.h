#pragma once

#include "display/Geometry.h"

#include <array>

namespace skeleton {

/// One Bézier curve, read from left to right.
class Curve {
public:
    Curve(display::Point from, display::Point control1, display::Point control2, display::Point to);

    double endX() const { return _endX; }
    double at(double x) const;

private:
    /// From 0 to 1 along the curve, as a polynomial.
    struct Way {
        double cubic, square, linear, start;
        double at(double s) const { return ((cubic * s + square) * s + linear) * s + start; }
        double slope(double s) const { return (3 * cubic * s + 2 * square) * s + linear; }
    };
    static Way way(double from, double control1, double control2, double to);

    Way _x;
    Way _y;
    double _endX;
};

} // namespace skeleton
