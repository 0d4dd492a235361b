#include "toolkit/component/TiledImage.h"

namespace toolkit {

namespace {

struct Axis {
    Slice first;
    Slice last;
    Slices middle;
};

/// `begin` and `size` are those of the centre in the texture.
Axis cutAxis(double length, double textureLength, double begin, double size, bool isRepeated) {
    const double end = begin + size;
    const double lastSize = textureLength - end;
    Axis axis{{0, begin, 0, begin}, {length - lastSize, length, end, textureLength}, {}};
    const double room = length - begin - lastSize;
    const int count = isRepeated && size > 0 ? std::max(1, int(room / size)) : 1;
    for (int i = 0; i < count; ++i)
        axis.middle.push_back({begin + size * i, i + 1 < count ? begin + size * (i + 1) : begin + room, begin, end});
    return axis;
}

} // namespace

TiledImage::TiledImage(const Scale9Textures& textures, bool repeatHorizontalCenterLine, bool repeatVerticalCenterLine,
    bool repeatCenterFrame)
    : Textured(textures.texture), _frame(textures.centralFrame), _repeatSides(repeatHorizontalCenterLine),
      _repeatTopAndBottom(repeatVerticalCenterLine),
      _repeatCenter(repeatCenterFrame && repeatHorizontalCenterLine && repeatVerticalCenterLine) {}

void TiledImage::applySize() {
    const auto across = [this](bool isRepeated) {
        return cutAxis(sizeComponent().width(), texture()->width(), _frame.x, _frame.width, isRepeated);
    };
    const auto down = [this](bool isRepeated) {
        return cutAxis(sizeComponent().height(), texture()->height(), _frame.y, _frame.height, isRepeated);
    };
    clearPieces();
    const Axis columns = across(_repeatTopAndBottom);
    const Axis rows = down(_repeatSides);
    addPieces({columns.first, columns.last}, {rows.first, rows.last});
    addPieces({columns.first, columns.last}, rows.middle);
    addPieces(columns.middle, {rows.first, rows.last});
    addPieces(across(_repeatCenter).middle, down(_repeatCenter).middle);
}

} // namespace toolkit
