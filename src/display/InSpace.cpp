#include "display/InSpace.h"

#include "display/Container.h"
#include "display/Painter.h"
#include "display/Stage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace display {

namespace {

Matrix aboveOf(const DisplayObject& object) {
    return object.parent() ? object.parent()->matrixTo(nullptr) : Matrix();
}

double focalLengthFor(const DisplayObject& object) {
    const auto* seenBy = object.stage();
    return seenBy ? seenBy->focalLength() : 900;
}

Point eyeOf(const DisplayObject& object) {
    const auto* seenBy = object.stage();
    return seenBy ? Point{seenBy->width() / 2, seenBy->height() / 2} : Point{};
}

} // namespace

double PlaceInSpace::normalized(double radians) {
    constexpr double PI = std::numbers::pi;
    if (radians >= -PI && radians <= PI)
        return radians;
    return std::remainder(radians, 2 * PI);
}

Matrix3D PlaceInSpace::toParent(const DisplayObject& object) const {
    return Matrix3D::translation(object.x(), object.y(), z) *
           Matrix3D::rotation(rotationX, rotationY, object.rotation()) *
           Matrix3D::scaling(object.scaleX(), object.scaleY(), 1) *
           Matrix3D::translation(-object.pivotX(), -object.pivotY(), 0);
}

Matrix3D PlaceInSpace::projection(const DisplayObject& object, const Matrix& parent, Point eye) const {
    return Matrix3D::perspective(eye, focalLengthFor(object)) * Matrix3D::from(parent) * toParent(object);
}

Point3D PlaceInSpace::cameraPosition(const DisplayObject& object) const {
    const Point eye = eyeOf(object);
    return (Matrix3D::from(aboveOf(object)) * toParent(object))
        .inverted()
        .apply({eye.x, eye.y, -focalLengthFor(object)});
}

Rectangle PlaceInSpace::boundsOf(const Rectangle& own, const DisplayObject& object, const DisplayObject* target) const {
    const Matrix3D toScreen = projection(object, aboveOf(object), eyeOf(object));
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

Point PlaceInSpace::seenAt(Point flat, const DisplayObject& object) const {
    const Matrix above = aboveOf(object);
    const Point onScreen = above.apply(object.matrix().apply(flat));
    // The object's plane and the screen's are each other's picture: a 3 x 3 matrix leads from one to the other.
    const Matrix3D p = projection(object, above, eyeOf(object));
    const Matrix3D plane{
        {p.m[0], p.m[1], 0, p.m[3], p.m[4], p.m[5], 0, p.m[7], 0, 0, 1, 0, p.m[12], p.m[13], 0, p.m[15]}};
    const Point3D inPlane = plane.inverted().apply({onScreen.x, onScreen.y, 0});
    return {inPlane.x, inPlane.y};
}

PlaceInSpace::Drawing::Drawing(const PlaceInSpace& place, const DisplayObject& object, Painter& painter)
    : _painter(painter), _matrix(painter.matrix()), _projection(painter.projection()) {
    const Matrix above = _matrix * object.matrix().inverted();
    if (_projection == Matrix3D())
        painter.setProjection(place.projection(object, above, painter.target().eye));
    else
        painter.setProjection(_projection * Matrix3D::from(above) * place.toParent(object));
    painter.setMatrix(Matrix());
}

PlaceInSpace::Drawing::~Drawing() {
    _painter.setMatrix(_matrix);
    _painter.setProjection(_projection);
}

} // namespace display
