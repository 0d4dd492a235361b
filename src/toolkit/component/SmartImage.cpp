#include "toolkit/component/SmartImage.h"

namespace toolkit {

void SmartImage::swapCorners(int first, int second) {
    const display::Point former = textureCoordinates(first);
    setTextureCoordinates(first, textureCoordinates(second));
    setTextureCoordinates(second, former);
}

void SmartImage::setFlipHorizontally(bool isFlipped) {
    if (std::exchange(_isFlippedHorizontally, isFlipped) != isFlipped)
        swapCorners(0, 1), swapCorners(2, 3);
}

void SmartImage::setFlipVertically(bool isFlipped) {
    if (std::exchange(_isFlippedVertically, isFlipped) != isFlipped)
        swapCorners(0, 2), swapCorners(1, 3);
}

} // namespace toolkit
