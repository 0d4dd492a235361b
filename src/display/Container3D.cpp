#include "display/Container3D.h"

#include "display/Painter.h"
#include "display/Stage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace display {

namespace {

/// From the eye to the picture, in pixels.
constexpr double FOCAL_LENGTH = 900;

Matrix aboveOf(const DisplayObject& object) {
    return object.parent() ? object.parent()->matrixTo(nullptr) : Matrix();
}

Point eyeOf(const DisplayObject& object) {
    const auto* seenBy = object.stage();
    return seenBy ? Point{seenBy->width() / 2, seenBy->height() / 2} : Point{};
}

} // namespace

double Container3D::normalized(double radians) {
    constexpr double PI = std::numbers::pi;
    if (radians >= -PI && radians <= PI)
        return radians;
    return std::remainder(radians, 2 * PI);
}

Matrix3D Container3D::toParent() const {
    return Matrix3D::translation(x(), y(), _z) * Matrix3D::rotation(_rotationX, _rotationY, rotation()) *
           Matrix3D::scaling(scaleX(), scaleY(), 1) * Matrix3D::translation(-pivotX(), -pivotY(), 0);
}

Matrix3D Container3D::projection(const Matrix& parent, Point eye) const {
    return Matrix3D::perspective(eye, FOCAL_LENGTH) * Matrix3D::from(parent) * toParent();
}

Point3D Container3D::cameraPosition() const {
    const Point eye = eyeOf(*this);
    return (Matrix3D::from(aboveOf(*this)) * toParent()).inverted().apply({eye.x, eye.y, -FOCAL_LENGTH});
}

Rectangle Container3D::bounds(const DisplayObject* target) const {
    const Rectangle own = Container::bounds(this);
    if (!target || target == this)
        return own;
    const Matrix3D toScreen = projection(aboveOf(*this), eyeOf(*this));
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
    const Matrix above = aboveOf(*this);
    const Point onScreen = above.apply(matrix().apply(local));
    // Our plane and the screen's are each other's picture: a 3 x 3 matrix leads from one to the other.
    const Matrix3D p = projection(above, eyeOf(*this));
    const Matrix3D plane{
        {p.m[0], p.m[1], 0, p.m[3], p.m[4], p.m[5], 0, p.m[7], 0, 0, 1, 0, p.m[12], p.m[13], 0, p.m[15]}};
    const Point3D seen = plane.inverted().apply({onScreen.x, onScreen.y, 0});
    const bool isFromEdge = !std::isfinite(seen.x) || !std::isfinite(seen.y);
    return isFromEdge ? nullptr : Container::hitTest({seen.x, seen.y}, isForTouch);
}

void Container3D::render(Painter& painter) {
    const Matrix place = painter.matrix();
    const Matrix3D outer = painter.projection();
    const Matrix above = place * matrix().inverted();
    painter.setProjection(
        outer == Matrix3D() ? projection(above, painter.target().eye) : outer * Matrix3D::from(above) * toParent());
    painter.setMatrix(Matrix());
    Container::render(painter);
    painter.setMatrix(place);
    painter.setProjection(outer);
}

} // namespace display
