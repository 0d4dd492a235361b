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

void TintImage::updateTint() {
    const double amount = std::clamp(_tintAmount, 0.0, 1.0);
    const auto mixed = [](uint32_t rgb, double share) {
        uint32_t result = 0;
        for (const int shift : {16, 8, 0})
            result |= uint32_t((rgb >> shift & 0xFF) * share + 0.5) << shift;
        return result;
    };
    setColor(mixed(0xFFFFFF, 1 - amount));
    _added = mixed(_tintColor, amount);
}

void TintImage::render(display::Painter& painter) {
    painter.setAddedColor(_added);
    SmartImage::render(painter);
    painter.setAddedColor(0);
}

} // namespace toolkit
