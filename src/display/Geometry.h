#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

namespace display {

/// "No size was set."
inline constexpr double UNSET = std::numeric_limits<double>::quiet_NaN();
inline bool isSet(double size) {
    return !std::isnan(size);
}

struct Point {
    double x = 0;
    double y = 0;

    friend bool operator==(const Point&, const Point&) = default;
};

struct Rectangle {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    bool isEmpty() const { return !(width > 0 && height > 0); }
    bool contains(Point p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < bottom(); }

    Rectangle intersection(const Rectangle& other) const {
        const double left = std::max(x, other.x);
        const double top = std::max(y, other.y);
        return {left, top, std::max(0.0, std::min(right(), other.right()) - left),
            std::max(0.0, std::min(bottom(), other.bottom()) - top)};
    }
    Rectangle united(const Rectangle& other) const {
        const double left = std::min(x, other.x);
        const double top = std::min(y, other.y);
        return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
    }
    friend bool operator==(const Rectangle&, const Rectangle&) = default;
};

/// x' = a x + c y + tx, y' = b x + d y + ty.
struct Matrix {
    double a = 1;
    double b = 0;
    double c = 0;
    double d = 1;
    double tx = 0;
    double ty = 0;

    static Matrix translation(double x, double y) { return {1, 0, 0, 1, x, y}; }
    static Matrix scaling(double x, double y) { return {x, 0, 0, y, 0, 0}; }

    Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }

    /// First the inner one, then this.
    Matrix operator*(const Matrix& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b, a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    Matrix inverted() const {
        const double determinant = a * d - b * c;
        if (determinant == 0)
            return {0, 0, 0, 0, 0, 0};
        const double f = 1 / determinant;
        return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
    }
    /// The smallest upright rectangle round the transformed one.
    Rectangle bounds(const Rectangle& r) const {
        const Point p = apply({r.x, r.y});
        const double w1 = a * r.width;
        const double w2 = c * r.height;
        const double h1 = b * r.width;
        const double h2 = d * r.height;
        const double left = p.x + std::min(w1, 0.0) + std::min(w2, 0.0);
        const double top = p.y + std::min(h1, 0.0) + std::min(h2, 0.0);
        return {left, top, std::abs(w1) + std::abs(w2), std::abs(h1) + std::abs(h2)};
    }
    friend bool operator==(const Matrix&, const Matrix&) = default;
};

} // namespace display
