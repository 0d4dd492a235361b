#include "toolkit/component/VScale3Bar.h"

namespace toolkit {

VScale3Bar::VScale3Bar(TexturePtr texture, double first, double middle)
    : CutImage(texture, 0, first < 0 ? std::trunc((texture->height() - 1) / 2) : first, texture->width(), middle) {}

void VScale3Bar::applySize() {
    clearPieces();
    const double textureWidth = texture()->width();
    addPieces({{0, sizeComponent().width(), 0, textureWidth}}, vertical.stretchedSharply(sizeComponent().height()));
}

} // namespace toolkit
