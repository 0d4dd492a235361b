#include "game/ui/header/HeaderCounterLayout.h"

namespace game::ui {

using toolkit::Anchor;

HeaderCounterLayout::HeaderCounterLayout()
    : StateButton({"header.counter.button", "header.counter.button_over", "header.counter.button_down"}) {}

void HeaderCounterLayout::createChildren() {
    StateButton::createChildren();
    // All counters of the header are drawn together: first the backgrounds, then the icons, ...
    add<GameImage>("header.counter.bg")->place(Anchor::LEFT, {.left = 45}).onLayer(1);
    iconImage = add<GameImage>();
    iconImage->place(Anchor::LEFT).onLayer(2);
    valueField = add<AutoFitTextField>(116, BitmapTextFormats::MEDIUM_30_GRADIENT);
    valueField->place(Anchor::CENTER, {.left = 27}).onLayer(3);
    plusImage = add<toolkit::SmartImage>(stateTexture());
    plusImage->place(Anchor::RIGHT, {.right = 20}).onLayer(4);
}

} // namespace game::ui
