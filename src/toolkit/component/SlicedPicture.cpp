#include "toolkit/component/SlicedPicture.h"

namespace toolkit {

using display::Rectangle;
using display::Vertex;

namespace {

/// What is left of a piece where the texture has pixels at all; they reach from `begin` to `end`.
Slice trimmed(const Slice& slice, double begin, double end) {
    const double stretch = (slice.end - slice.begin) / (slice.textureEnd - slice.textureBegin);
    const double cutBefore = std::max(0.0, begin - slice.textureBegin);
    const double cutBehind = std::max(0.0, slice.textureEnd - end);
    return {slice.begin + cutBefore * stretch, slice.end - cutBehind * stretch, slice.textureBegin + cutBefore,
        slice.textureEnd - cutBehind};
}

} // namespace

void SlicedPicture::addPieces(const Slices& columns, const Slices& rows) {
    changed();
    const Rectangle content = _texture->content();
    const auto corner = [&](double x, double y, double u, double v) {
        const auto place = _texture->toStorage((u - content.x) / content.width, (v - content.y) / content.height);
        return Vertex{float(x), float(y), float(place.x), float(place.y)};
    };
    for (const Slice& fullRow : rows) {
        const Slice row = trimmed(fullRow, content.y, content.bottom());
        for (const Slice& fullColumn : columns) {
            const Slice column = trimmed(fullColumn, content.x, content.right());
            if (!(column.end > column.begin && row.end > row.begin)) // Also pieces without size, which have no numbers.
                continue;
            _pieces.push_back({corner(column.begin, row.begin, column.textureBegin, row.textureBegin),
                corner(column.end, row.begin, column.textureEnd, row.textureBegin),
                corner(column.begin, row.end, column.textureBegin, row.textureEnd),
                corner(column.end, row.end, column.textureEnd, row.textureEnd)});
        }
    }
}

void SlicedPicture::render(display::Painter& painter) {
    const uint32_t rgba = display::packColor(_color);
    for (auto& piece : _pieces) {
        for (auto& vertex : piece)
            vertex.rgba = rgba;
        painter.addQuad(_texture->storage().get(), piece, _texture->isOpaque());
    }
}

} // namespace toolkit
