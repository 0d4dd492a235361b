#include "toolkit/component/SmartImage.h"

#include "toolkit/utils/ImageUtils.h"

namespace toolkit {

void SmartImage::setFlipHorizontally(bool isFlipped) {
    if (std::exchange(_isFlippedHorizontally, isFlipped) != isFlipped)
        ImageUtils::flipTextureHorizontally(*this);
}

void SmartImage::setFlipVertically(bool isFlipped) {
    if (std::exchange(_isFlippedVertically, isFlipped) != isFlipped)
        ImageUtils::flipTextureVertically(*this);
}

} // namespace toolkit
