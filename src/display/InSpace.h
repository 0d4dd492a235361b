#pragma once

#include "display/DisplayObject.h"
#include "display/Matrix3D.h"

namespace display {

class Painter;

/// How an object stands in space, besides its place on the stage.
struct PlaceInSpace {
    double z = 0;
    double rotationX = 0;
    double rotationY = 0;

    /// Where the viewer's eye is, in the object's coordinates.
    Point3D cameraPosition(const DisplayObject& object) const;
    /// The rectangle round a part of the object as the target sees it.
    Rectangle boundsOf(const Rectangle& own, const DisplayObject& object, const DisplayObject* target) const;
    /// From the point where the object would be hit if it lay flat to the one that is seen there. Not finite when it is
    /// seen from its edge.
    Point seenAt(Point flat, const DisplayObject& object) const;
    /// Until it is gone, the painter draws the object's content in space.
    class Drawing {
    public:
        Drawing(const PlaceInSpace& place, const DisplayObject& object, Painter& painter);
        ~Drawing();
        Drawing(const Drawing&) = delete;
        Drawing& operator=(const Drawing&) = delete;

    private:
        Painter& _painter;
        Matrix _matrix;
        Matrix3D _projection;
    };

    static double normalized(double radians);

private:
    /// From the object's coordinates to the parent's, without perspective.
    Matrix3D toParent(const DisplayObject& object) const;
    /// From the object's coordinates to the screen's, where the parent stands at `parent`.
    Matrix3D projection(const DisplayObject& object, const Matrix& parent, Point eye) const;
};

/// Gives a container a depth and lets it turn about three axes, first x, then y, then z, which is `rotation`. Its
/// children are shown in perspective, as seen by an eye before the middle of the stage, in tree order. +z leads away
/// from the viewer.
template <class Base>
class InSpace : public Base {
public:
    double z() const { return _place.z; }
    void setZ(double z) { this->set(_place.z, z); }
    /// Radians. They are given back between -180 and 180 degrees; -180 stays itself.
    double rotationX() const { return PlaceInSpace::normalized(_place.rotationX); }
    void setRotationX(double radians) { this->set(_place.rotationX, radians); }
    double rotationY() const { return PlaceInSpace::normalized(_place.rotationY); }
    void setRotationY(double radians) { this->set(_place.rotationY, radians); }

    /// Where the viewer's eye is, in our own coordinates. A z of 0 or more: it sees the back.
    Point3D cameraPosition() const { return _place.cameraPosition(*this); }

    DisplayObject* hitTest(Point local, bool isForTouch = false) override {
        const Point seen = _place.seenAt(local, *this);
        return std::isfinite(seen.x) && std::isfinite(seen.y) ? Base::hitTest(seen, isForTouch) : nullptr;
    }
    void render(Painter& painter) override {
        const PlaceInSpace::Drawing drawing(_place, *this, painter);
        Base::render(painter);
    }

protected:
    using Base::Base;

    const PlaceInSpace& placeInSpace() const { return _place; }

private:
    PlaceInSpace _place;
};

} // namespace display
