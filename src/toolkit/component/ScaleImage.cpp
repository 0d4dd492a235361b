#include "toolkit/component/ScaleImage.h"

namespace toolkit {

Slices Cut::stretched(double length) const {
    const double rims = first + last;
    const double begin = length >= rims ? first : length * first / rims;
    const double end = length >= rims ? length - last : begin;
    return {{0, begin, 0, first},
            {begin, end, first, first + middle},
            {end, length, first + middle, first + middle + last}};
}

Slices Cut::repeated(double length) const {
    Slices slices = stretched(length);
    const Slice center = slices[1];
    const double room = center.end - center.begin;
    const int count = middle > 0 ? int(std::ceil(room / middle)) : 0;
    slices.erase(slices.begin() + 1);
    for (int i = 0; i < count; ++i)
        slices.push_back({center.begin + room * i / count, center.begin + room * (i + 1) / count, center.textureBegin,
                          center.textureEnd});
    return slices;
}

int Cut::closestLength(double length) const {
    const double rims = first + last;
    return int(rims + (middle > 0 ? middle * std::max(0.0, std::ceil((length - rims) / middle)) : 0));
}

CutImage::CutImage(TexturePtr picture, double left, double top, double centerWidth, double centerHeight)
    : Textured(std::move(picture)), horizontal(texture()->width(), left, centerWidth),
      vertical(texture()->height(), top, centerHeight) {}

void ScaleImage::applySize() {
    clearPieces();
    addPieces(horizontal.stretched(sizeComponent().width()), vertical.stretched(sizeComponent().height()));
}

void NewTiledImage::applySize() {
    clearPieces();
    addPieces(horizontal.repeated(sizeComponent().width()), vertical.repeated(sizeComponent().height()));
}

HScale3Bar::HScale3Bar(TexturePtr texture, double first, double middle)
    : CutImage(texture, first < 0 ? std::trunc((texture->width() - 1) / 2) : first, 0, middle, texture->height()) {}

void HScale3Bar::applySize() {
    clearPieces();
    const double textureHeight = texture()->height();
    addPieces(horizontal.stretched(sizeComponent().width()), {{0, sizeComponent().height(), 0, textureHeight}});
}

VScale3Bar::VScale3Bar(TexturePtr texture, double first, double middle)
    : CutImage(texture, 0, first < 0 ? std::trunc((texture->height() - 1) / 2) : first, texture->width(), middle) {}

void VScale3Bar::applySize() {
    clearPieces();
    const double textureWidth = texture()->width();
    addPieces({{0, sizeComponent().width(), 0, textureWidth}}, vertical.stretched(sizeComponent().height()));
}

} // namespace toolkit
