#include "skeleton/ClipShape.h"

#include <numeric>

namespace skeleton {

/// Twice the area of a triangle; negative when it goes round the other way.
double ClipShape::area(size_t a, size_t b, size_t c) const {
    const auto x = [&](size_t i) { return double(_points[i * 2]); };
    const auto y = [&](size_t i) { return double(_points[i * 2 + 1]); };
    return (x(b) - x(a)) * (y(c) - y(a)) - (x(c) - x(a)) * (y(b) - y(a));
}

/// A corner that can be cut off: nothing of the polygon reaches into it.
bool ClipShape::isEar(size_t place, double side) const {
    const size_t count = _rest.size();
    const size_t before = _rest[(place + count - 1) % count], tip = _rest[place], after = _rest[(place + 1) % count];
    if (area(before, tip, after) * side < 0)
        return false;
    for (const size_t other : _rest)
        if (other != before && other != tip && other != after && area(before, tip, other) * side > 0 &&
            area(tip, after, other) * side > 0 && area(after, before, other) * side > 0)
            return false;
    return true;
}

void ClipShape::cutIntoTriangles() {
    _corners.clear();
    _rest.resize(_points.size() / 2);
    std::iota(_rest.begin(), _rest.end(), 0);
    double side = 0;
    for (size_t i = 2; i < _rest.size(); ++i)
        side += area(0, i - 1, i);
    while (_rest.size() >= 3) {
        size_t ear = 0;
        while (ear < _rest.size() - 1 && !isEar(ear, side))
            ++ear; // One that crosses itself may have none: then any will do.
        const size_t count = _rest.size();
        for (const size_t place : {ear + count - 1, ear, ear + 1, ear + 1}) {
            const size_t point = _rest[place % count];
            _corners.push_back({_points[point * 2], _points[point * 2 + 1]});
        }
        _rest.erase(_rest.begin() + ptrdiff_t(ear));
    }
}

void ClipShape::render(display::Painter& painter) {
    painter.addQuads(nullptr, _corners.data(), _corners.size() / 4);
}

} // namespace skeleton
