#include "game/combat/players/CombatProgressBarHint.h"

#include "game/ui/GameImage.h"
#include "platform/Numbers.h"

namespace game::combat {

using platform::toInt;
using ui::BitmapTextFormats;

namespace {

constexpr double BEYOND_LINE = 5;
constexpr double TEXT_MARGIN = 20;

} // namespace

void CombatProgressBarHint::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setTouchable(false);
}

void CombatProgressBarHint::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    _bg = add<toolkit::ScaleImage>(ui::textureOf(_bgKey));
    _valueText = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_20_GRADIENT);
    const auto spark = add<ui::GameImage>(_sparkKey);
    spark->setX(-toInt(spark->width() / 2));
}

void CombatProgressBarHint::setValue(int value) {
    _valueText->setText((value > 0 ? "+" : "") + std::to_string(value));
    const double width = _valueText->width() + 2 * TEXT_MARGIN;
    _bg->setWidth(width);
    _bg->setScaleX(_isAlignedLeft ? 1 : -1);
    _bg->setX(_isAlignedLeft ? -BEYOND_LINE : BEYOND_LINE);
    _valueText->setPosition((_isAlignedLeft ? _bg->x() : _bg->x() - width) + TEXT_MARGIN,
                            toInt((_bg->height() - _valueText->height()) / 2));
}

} // namespace game::combat
