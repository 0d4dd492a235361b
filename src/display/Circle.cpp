#include "display/Circle.h"

#include "display/Painter.h"

#include <cmath>
#include <numbers>

namespace display {

namespace {

constexpr int SIDES = 48;

} // namespace

Rectangle Circle::bounds(const DisplayObject* target) const {
    return matrixTo(target ? target : this).bounds({-_radius, -_radius, 2 * _radius, 2 * _radius});
}

DisplayObject* Circle::hitTest(Point local, bool isForTouch) {
    return std::hypot(local.x, local.y) <= _radius ? DisplayObject::hitTest(local, isForTouch) : nullptr;
}

void Circle::render(Painter& painter) {
    if (_radius <= 0)
        return;
    // The rim is a pixel of the screen wide and runs out to nothing.
    const auto& target = painter.target();
    const double scale = std::hypot(painter.matrix().a, painter.matrix().b) * target.viewPort.width / target.area.width;
    const double half = std::min(_radius, scale > 0 ? 0.5 / scale : 0.5);
    const auto at = [this](int side, double radius, double alpha) {
        const double angle = 2 * std::numbers::pi * side / SIDES;
        return Vertex{float(radius * std::cos(angle)), float(radius * std::sin(angle)), 0, 0, packColor(_color, alpha)};
    };
    for (int i = 0; i < SIDES; ++i) {
        const Vertex from = at(i, _radius - half, 1), to = at(i + 1, _radius - half, 1);
        painter.addQuad(nullptr, {at(i, 0, 1), from, to, to});
        painter.addQuad(nullptr, {from, at(i, _radius + half, 0), to, at(i + 1, _radius + half, 0)});
    }
}

} // namespace display
