#pragma once

#include "display/Container.h"
#include "display/Matrix3D.h"

namespace display {

/// A container with a depth that turns about three axes, first x, then y, then z, which is `rotation`. Its children are
/// shown in perspective, as seen by an eye before the middle of the stage, in tree order. +z leads away from the
/// viewer.
class Container3D : public Container {
public:
    double z() const { return _z; }
    void setZ(double z) { set(_z, z); }
    /// Radians. They are given back between -180 and 180 degrees; -180 stays itself.
    double rotationX() const { return normalized(_rotationX); }
    void setRotationX(double radians) { set(_rotationX, radians); }
    double rotationY() const { return normalized(_rotationY); }
    void setRotationY(double radians) { set(_rotationY, radians); }

    /// Where the viewer's eye is, in our own coordinates. A z of 0 or more: it sees the back.
    Point3D cameraPosition() const;

    Rectangle bounds(const DisplayObject* target) const override;
    DisplayObject* hitTest(Point local, bool isForTouch = false) override;
    void render(Painter& painter) override;

protected:
    Container3D() = default;

private:
    static double normalized(double radians);
    /// Without perspective.
    Matrix3D toParent() const;
    /// To the screen, where the parent stands at `parent`.
    Matrix3D projection(const Matrix& parent, Point eye) const;

    double _z = 0;
    double _rotationX = 0;
    double _rotationY = 0;
};

} // namespace display
