#include "toolkit/component/HScale3Bar.h"

namespace toolkit {

HScale3Bar::HScale3Bar(TexturePtr texture, double first, double middle)
    : CutImage(texture, first < 0 ? std::trunc((texture->width() - 1) / 2) : first, 0, middle, texture->height()) {}

void HScale3Bar::applySize() {
    clearPieces();
    const double textureHeight = texture()->height();
    addPieces(horizontal.stretchedSharply(sizeComponent().width()), {{0, sizeComponent().height(), 0, textureHeight}});
}

} // namespace toolkit
