#include "display/QuadBatch.h"

namespace display {

void QuadBatch::clear() {
    _corners.clear();
    _runs.clear();
    changed();
}

void QuadBatch::add(const Image& image, const Matrix& place, double alpha) {
    if (image.texture())
        add(image.texture()->storage(), image.corners(), place, alpha);
}

void QuadBatch::add(const Quad& quad, const Matrix& place, double alpha) {
    add(nullptr, quad.corners(), place, alpha);
}

void QuadBatch::add(
    std::shared_ptr<const TextureStorage> picture, std::array<Vertex, 4> corners, const Matrix& place, double alpha) {
    for (auto& corner : corners) {
        const Point point = place.apply({corner.x, corner.y});
        corner.x = float(point.x);
        corner.y = float(point.y);
        corner.rgba = (corner.rgba & 0xFFFFFF) | uint32_t((corner.rgba >> 24) * std::clamp(alpha, 0.0, 1.0) + 0.5)
                                                     << 24;
    }
    _corners.insert(_corners.end(), corners.begin(), corners.end());
    if (_runs.empty() || _runs.back().picture != picture)
        _runs.push_back({std::move(picture), 0});
    _runs.back().end = _corners.size();
    changed();
}

void QuadBatch::setColor(uint32_t rgb) {
    for (auto& corner : _corners)
        corner.rgba = (corner.rgba & 0xFF000000) | packColor(rgb, 0);
    changed();
}

Rectangle QuadBatch::bounds(const DisplayObject* target) const {
    const Matrix matrix = matrixTo(target ? target : this);
    if (_corners.empty())
        return {matrix.tx, matrix.ty, 0, 0};
    const Point first = matrix.apply({_corners[0].x, _corners[0].y});
    Rectangle all{first.x, first.y, 0, 0};
    for (const auto& corner : _corners) {
        const Point point = matrix.apply({corner.x, corner.y});
        all = all.united({point.x, point.y, 0, 0});
    }
    return all;
}

void QuadBatch::render(Painter& painter) {
    size_t begin = 0;
    for (const auto& [picture, end] : _runs) {
        painter.addQuads(picture.get(), &_corners[begin], (end - begin) / 4);
        begin = end;
    }
}

} // namespace display
