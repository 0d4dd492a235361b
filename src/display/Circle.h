#pragma once

#include "display/DisplayObject.h"

namespace display {

/// A filled circle about its own origin, smooth at its edge.
class Circle : public DisplayObject {
public:
    double radius() const { return _radius; }
    void setRadius(double radius) { set(_radius, radius); }
    uint32_t color() const { return _color; }
    void setColor(uint32_t rgb) { set(_color, rgb); }

    Rectangle bounds(const DisplayObject* target) const override;
    DisplayObject* hitTest(Point local, bool isForTouch = false) override;
    void render(Painter& painter) override;

protected:
    Circle(double radius, uint32_t rgb) : _radius(radius), _color(rgb) {}

private:
    double _radius;
    uint32_t _color;
};

} // namespace display
