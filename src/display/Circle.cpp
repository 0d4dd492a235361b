#include "display/Circle.h"

#include "display/Painter.h"

#include <cmath>
#include <numbers>

namespace display {

namespace {

constexpr size_t CORNERS = 48;

// A fan round the centre, which is vertex 0, and a rim round the fan.
constexpr auto INDICES = [] {
    std::array<uint16_t, CORNERS * 9> indices{};
    size_t next = 0;
    for (size_t i = 0; i < CORNERS; ++i) {
        const size_t inner = 1 + i, innerNext = 1 + (i + 1) % CORNERS;
        for (const size_t vertex : {size_t(0), inner, innerNext, inner, inner + CORNERS, innerNext, innerNext,
                 inner + CORNERS, innerNext + CORNERS})
            indices[next++] = uint16_t(vertex);
    }
    return indices;
}();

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
    std::array<Vertex, 1 + 2 * CORNERS> vertices;
    vertices[0].rgba = packColor(_color);
    for (size_t i = 0; i < CORNERS; ++i) {
        const double angle = 2 * std::numbers::pi * double(i) / CORNERS;
        const auto at = [&](double radius) { return Point{radius * std::cos(angle), radius * std::sin(angle)}; };
        const Point inner = at(_radius - half);
        const Point outer = at(_radius + half);
        vertices[1 + i] = {float(inner.x), float(inner.y), 0, 0, packColor(_color)};
        vertices[1 + CORNERS + i] = {float(outer.x), float(outer.y), 0, 0, packColor(_color, 0)};
    }
    painter.addMesh(nullptr, vertices.data(), INDICES.data(), INDICES.size());
}

} // namespace display
