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
    _bg->setWidth(_valueText->width() + 2 * TEXT_MARGIN);
    _valueText->setY(toInt((_bg->height() - _valueText->height()) / 2));
}

void CombatProgressBarHint::setToTheRight(bool isToTheRight) {
    _bg->setScaleX(isToTheRight ? 1 : -1);
    _bg->setX(isToTheRight ? -BEYOND_LINE : BEYOND_LINE);
    _valueText->setX((isToTheRight ? _bg->x() : _bg->x() - length()) + TEXT_MARGIN);
}

} // namespace game::combat
