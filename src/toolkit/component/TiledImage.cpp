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

/// The background fills the group and so has no say in its size but this.
class TiledBgGroup::Layout : public SimpleLayout {
public:
    std::shared_ptr<NewTiledImage> background;

    void calculateWrapSizes(const Group& group) override {
        SimpleLayout::calculateWrapSizes(group);
        _width = std::max(_width, double(background->getClosestWidth(_width)));
        _height = std::max(_height, double(background->getClosestHeight(_height)));
    }
};

TiledBgGroup::TiledBgGroup(TexturePtr texture, double left, double top, double centerWidth, double centerHeight)
    : Group(std::make_unique<Layout>()), _texture(std::move(texture)), _left(left), _top(top),
      _centerWidth(centerWidth), _centerHeight(centerHeight) {}

void TiledBgGroup::createChildren() {
    Group::createChildren();
    auto background = platform::create<NewTiledImage>(_texture, _left, _top, _centerWidth, _centerHeight);
    static_cast<Layout&>(layout()).background = background;
    background->fill();
    addChild(background);
}

} // namespace toolkit
