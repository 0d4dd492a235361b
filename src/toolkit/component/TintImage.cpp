#include "toolkit/component/TintImage.h"

namespace toolkit {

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
