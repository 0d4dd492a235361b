#include "game/combat/field/HintPointerLayout.h"

#include "display/FrameClock.h"
#include "game/combat/field/CellView.h"

#include <numbers>

namespace game::combat {

using display::FrameClock;

void HintPointerLayout::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    setTouchable(false);
    setVisible(false);
    _finger = add<animation::AnimationContainer>("tutorial_pointer");
    _finger->setScale(CellView::PICTURE_SCALE);
    _finger->prepare();
}

void HintPointerLayout::show(display::Point globalPoint, bool flipY) {
    hide();
    const auto point = globalToLocal(globalPoint);
    _finger->setPosition(point.x, point.y);
    _finger->setRotation(flipY ? std::numbers::pi : 0);
    setVisible(true);
}

void HintPointerLayout::hide() {
    setVisible(false);
    FrameClock::game().removeTweens(_finger.get());
    _finger->stop();
}

} // namespace game::combat
