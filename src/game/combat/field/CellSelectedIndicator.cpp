#include "game/combat/field/CellSelectedIndicator.h"

#include "display/Tween.h"
#include "game/combat/field/CellView.h"

#include <numbers>

namespace game::combat {

using display::FrameClock;

namespace {

constexpr double TURN_SECONDS = 3;

} // namespace

void CellSelectedIndicator::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    setTouchable(false);
    _ring = add<ui::GameImage>("combat.gem_selector");
    _ring->setPivotX(_ring->texture()->width() / 2);
    _ring->setPivotY(_ring->texture()->height() / 2);
    _ring->setScale(CellView::PICTURE_SCALE);
    _ring->setPosition(CellView::HALF_SIZE, CellView::HALF_SIZE);
}

void CellSelectedIndicator::start() {
    if (isDisposed())
        return;
    FrameClock::game().removeTweens(_ring.get());
    _ring->setRotation(0);
    FrameClock::game().tween(_ring, TURN_SECONDS).rotateTo(-2 * std::numbers::pi).repeat(0);
}

void CellSelectedIndicator::stop() {
    if (isDisposed())
        return;
    FrameClock::game().removeTweens(_ring.get());
    removeFromParent();
}

} // namespace game::combat
