#include "toolkit/component/RadialFillQuad.h"

#include "display/Painter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace toolkit {

display::Rectangle RadialFillQuad::bounds(const display::DisplayObject* target) const {
    return matrixTo(target ? target : this).bounds({0, 0, sizeComponent().width(), sizeComponent().height()});
}

void RadialFillQuad::render(display::Painter& painter) {
    using std::numbers::pi;
    const double halfWidth = sizeComponent().width() / 2, halfHeight = sizeComponent().height() / 2;
    const double sweep = std::clamp(_fillAmount, 0.0, 1.0) * 2 * pi;
    if (!(halfWidth > 0 && halfHeight > 0 && sweep > 0))
        return;
    // Where the hand at an angle, clockwise from straight down, meets the border.
    const auto meet = [&](double angle) {
        const double x = -std::sin(angle), y = std::cos(angle);
        const double reach =
            std::min(x == 0 ? HUGE_VAL : halfWidth / std::abs(x), y == 0 ? HUGE_VAL : halfHeight / std::abs(y));
        return display::Vertex{
            float(halfWidth + x * reach), float(halfHeight + y * reach), 0, 0, display::packColor(_rgb)};
    };
    const display::Vertex middle{float(halfWidth), float(halfHeight), 0, 0, display::packColor(_rgb)};
    display::Vertex last = meet(0);
    const auto fillTo = [&](double angle) {
        const display::Vertex next = meet(angle);
        painter.addQuad(nullptr, {middle, last, next, next});
        last = next;
    };
    const double corner = std::atan2(halfWidth, halfHeight);
    for (const double angle : {corner, pi - corner, pi + corner, 2 * pi - corner})
        if (angle < sweep)
            fillTo(angle);
    fillTo(sweep);
}

} // namespace toolkit
