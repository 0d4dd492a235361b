#include "display/Container3D.h"

#include "display/Painter.h"
#include "display/Stage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace display {

double Container3D::normalized(double radians) {
    constexpr double PI = std::numbers::pi;
    if (radians >= -PI && radians <= PI)
        return radians;
    return std::remainder(radians, 2 * PI);
}

Matrix3D Container3D::placeInSpace() const {
    return Matrix3D::translation(x(), y(), _z) * Matrix3D::rotation(_rotationX, _rotationY, rotation()) *
           Matrix3D::scaling(scaleX(), scaleY(), 1) * Matrix3D::translation(-pivotX(), -pivotY(), 0);
}

double Container3D::focalLength() const {
    const auto* seenBy = stage();
    return seenBy ? seenBy->focalLength() : 900;
}

Point Container3D::eye() const {
    const auto* seenBy = stage();
    return seenBy ? Point{seenBy->width() / 2, seenBy->height() / 2} : Point{};
}

Matrix3D Container3D::projection(const Matrix& parentPlace, Point centre) const {
    return Matrix3D::perspective(centre, focalLength()) * Matrix3D::from(parentPlace) * placeInSpace();
}

Point3D Container3D::cameraPosition() const {
    const Matrix above = parent() ? parent()->matrixTo(nullptr) : Matrix();
    const Point centre = eye();
    return (Matrix3D::from(above) * placeInSpace()).inverted().apply({centre.x, centre.y, -focalLength()});
}

Rectangle Container3D::bounds(const DisplayObject* target) const {
    const Rectangle own = Container::bounds(this);
    if (!target || target == this)
        return own;
    const Matrix above = parent() ? parent()->matrixTo(nullptr) : Matrix();
    const Matrix3D toScreen = projection(above, eye());
    Point least{INFINITY, INFINITY}, most{-INFINITY, -INFINITY};
    for (const auto& [x, y] : {Point{own.x, own.y}, Point{own.right(), own.y}, Point{own.x, own.bottom()},
                               Point{own.right(), own.bottom()}}) {
        const Point3D corner = toScreen.apply({x, y, 0});
        least = {std::min(least.x, corner.x), std::min(least.y, corner.y)};
        most = {std::max(most.x, corner.x), std::max(most.y, corner.y)};
    }
    const Rectangle onScreen{least.x, least.y, most.x - least.x, most.y - least.y};
    return target->matrixTo(nullptr).inverted().bounds(onScreen);
}

DisplayObject* Container3D::hitTest(Point local, bool isForTouch) {
    const Matrix above = parent() ? parent()->matrixTo(nullptr) : Matrix();
    const Point onScreen = above.apply(matrix().apply(local)); // As if we lay flat.
    // Our plane and the screen's are each other's picture: a 3 x 3 matrix leads from one to the other.
    const Matrix3D p = projection(above, eye());
    const Matrix3D flat{
        {p.m[0], p.m[1], 0, p.m[3], p.m[4], p.m[5], 0, p.m[7], 0, 0, 1, 0, p.m[12], p.m[13], 0, p.m[15]}};
    const Point3D inPlane = flat.inverted().apply({onScreen.x, onScreen.y, 0});
    if (!std::isfinite(inPlane.x) || !std::isfinite(inPlane.y))
        return nullptr; // Seen from its edge.
    return Container::hitTest({inPlane.x, inPlane.y}, isForTouch);
}

void Container3D::render(Painter& painter) {
    const Matrix own = painter.matrix();
    const Matrix3D outer = painter.projection();
    const Matrix above = own * matrix().inverted();
    if (outer == Matrix3D()) {
        painter.setProjection(projection(above, painter.target().eye));
    } else {
        painter.setProjection(outer * Matrix3D::from(above) * placeInSpace());
    }
    painter.setMatrix(Matrix());
    Container::render(painter);
    painter.setMatrix(own);
    painter.setProjection(outer);
}

} // namespace display
