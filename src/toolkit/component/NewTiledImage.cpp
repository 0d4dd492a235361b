#include "toolkit/component/NewTiledImage.h"

namespace toolkit {

void NewTiledImage::applySize() {
    clearPieces();
    addPieces(horizontal.repeated(sizeComponent().width()), vertical.repeated(sizeComponent().height()));
}

} // namespace toolkit
