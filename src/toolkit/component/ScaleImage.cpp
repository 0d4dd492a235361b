#include "toolkit/component/ScaleImage.h"

namespace toolkit {

void ScaleImage::applySize() {
    clearPieces();
    addPieces(horizontal.stretched(sizeComponent().width()), vertical.stretched(sizeComponent().height()));
}

} // namespace toolkit
