#include "display/Matrix3D.h"

namespace display {

Matrix3D Matrix3D::rotation(double x, double y, double z) {
    const double cx = std::cos(x), sx = std::sin(x), cy = std::cos(y), sy = std::sin(y), cz = std::cos(z),
                 sz = std::sin(z);
    const Matrix3D aboutX{{1, 0, 0, 0, 0, cx, sx, 0, 0, -sx, cx, 0, 0, 0, 0, 1}};
    const Matrix3D aboutY{{cy, 0, -sy, 0, 0, 1, 0, 0, sy, 0, cy, 0, 0, 0, 0, 1}};
    const Matrix3D aboutZ{{cz, sz, 0, 0, -sz, cz, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
    return aboutZ * (aboutY * aboutX);
}

Matrix3D Matrix3D::perspective(Point centre, double focalLength) {
    // screen = centre + (p - centre) * f / (f + z); written with w = (f + z) / f.
    const double k = 1 / focalLength;
    return {{1, 0, 0, 0, 0, 1, 0, 0, centre.x * k, centre.y * k, 1, k, 0, 0, 0, 1}};
}

Matrix3D Matrix3D::operator*(const Matrix3D& inner) const {
    Matrix3D result;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row) {
            double sum = 0;
            for (int k = 0; k < 4; ++k)
                sum += m[size_t(k * 4 + row)] * inner.m[size_t(column * 4 + k)];
            result.m[size_t(column * 4 + row)] = sum;
        }
    return result;
}

Matrix3D Matrix3D::inverted() const {
    // Gauss and Jordan on the rows, with the largest pivot.
    double rows[4][8] = {};
    for (int r = 0; r < 4; ++r) {
        for (int c = 0; c < 4; ++c)
            rows[r][c] = m[size_t(c * 4 + r)];
        rows[r][4 + r] = 1;
    }
    for (int i = 0; i < 4; ++i) {
        int best = i;
        for (int r = i + 1; r < 4; ++r)
            if (std::abs(rows[r][i]) > std::abs(rows[best][i]))
                best = r;
        if (rows[best][i] == 0)
            return Matrix3D{{}};
        std::swap(rows[i], rows[best]);
        const double pivot = rows[i][i];
        for (double& value : rows[i])
            value /= pivot;
        for (int r = 0; r < 4; ++r) {
            const double factor = rows[r][i];
            if (r != i)
                for (int c = 0; c < 8; ++c)
                    rows[r][c] -= factor * rows[i][c];
        }
    }
    Matrix3D result;
    for (int r = 0; r < 4; ++r)
        for (int c = 0; c < 4; ++c)
            result.m[size_t(c * 4 + r)] = rows[r][4 + c];
    return result;
}

Point3D Matrix3D::apply(const Point3D& p) const {
    const auto row = [&](size_t r) { return m[r] * p.x + m[4 + r] * p.y + m[8 + r] * p.z + m[12 + r]; };
    const double w = row(3);
    return {row(0) / w, row(1) / w, row(2) / w};
}

} // namespace display
