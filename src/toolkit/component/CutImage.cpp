#include "toolkit/component/CutImage.h"

namespace toolkit {

Cut::Cut(double textureLength, double firstLength, double middleLength, double centeredLength)
    : first(firstLength), middle(middleLength), last(0), _isCentered(firstLength < 0), _centeredLength(centeredLength) {
    fit(textureLength);
}

void Cut::fit(double textureLength) {
    if (_isCentered)
        first = std::max(0.0, std::trunc((textureLength - _centeredLength) / 2));
    last = std::max(0.0, textureLength - first - middle);
}

Slices Cut::stretched(double length) const {
    const double rims = first + last;
    const double begin = length >= rims ? first : length * first / rims;
    const double end = length >= rims ? length - last : begin;
    return {{0, begin, 0, first}, {begin, end, first, first + middle},
        {end, length, first + middle, first + middle + last}};
}

Slices Cut::stretchedSharply(double length) const {
    Slices slices = stretched(std::trunc(length));
    slices[1].begin = slices[0].end = std::trunc(slices[0].end);
    slices[2].begin = slices[1].end = std::trunc(slices[1].end);
    slices[2].end = length;
    return slices;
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

void CutImage::applySize() {
    horizontal.fit(texture()->width());
    vertical.fit(texture()->height());
    clearPieces();
    addPieces(columns(sizeComponent().width()), rows(sizeComponent().height()));
}

} // namespace toolkit
