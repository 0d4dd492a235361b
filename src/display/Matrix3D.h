#pragma once

#include "display/Geometry.h"

#include <array>

namespace display {

struct Point3D {
    double x = 0;
    double y = 0;
    double z = 0;
};

/// A 4 x 4 transform in columns, as the GPU takes it.
struct Matrix3D {
    std::array<double, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix3D from(const Matrix& flat) {
        return {{flat.a, flat.b, 0, 0, flat.c, flat.d, 0, 0, 0, 0, 1, 0, flat.tx, flat.ty, 0, 1}};
    }
    static Matrix3D translation(double x, double y, double z) {
        return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1}};
    }
    static Matrix3D scaling(double x, double y, double z) { return {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}}; }
    /// A turn about the x, then the y, then the z axis.
    static Matrix3D rotation(double x, double y, double z);
    /// What the eye sees that looks at `centre` from a distance of `focalLength`; +z goes away from it.
    static Matrix3D perspective(Point centre, double focalLength);

    Matrix3D operator*(const Matrix3D& inner) const;
    Matrix3D inverted() const;
    /// Divided by w.
    Point3D apply(const Point3D& p) const;
    friend bool operator==(const Matrix3D&, const Matrix3D&) = default;
};

} // namespace display
