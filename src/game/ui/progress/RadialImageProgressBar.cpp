#include "game/ui/progress/RadialImageProgressBar.h"

#include "display/Tween.h"

namespace game::ui {

using display::FrameClock;
using toolkit::RadialFillQuad;

void RadialImageProgressBar::createChildren() {
    SimpleGroup::createChildren();
    const auto image = add<GameImage>(_textureKey);
    _mask = platform::create<RadialFillQuad>(image->width(), image->height());
    image->setMask(_mask);
}

void RadialImageProgressBar::showValue(int value, int maximum) {
    _value = value;
    _maximum = maximum;
    FrameClock::game().removeTweens(_mask.get());
    _mask->setFillAmount(shareOf(value));
}

void RadialImageProgressBar::animateTo(int value, double seconds) {
    if (std::exchange(_value, value) == value)
        return;
    FrameClock::game().removeTweens(_mask.get());
    FrameClock::game()
        .tween(_mask, seconds, display::TransitionFunctions::easeOut)
        .animate(&RadialFillQuad::fillAmount, &RadialFillQuad::setFillAmount, shareOf(value));
}

} // namespace game::ui
