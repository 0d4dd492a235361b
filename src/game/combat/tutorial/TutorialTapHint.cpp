#include "game/combat/tutorial/TutorialTapHint.h"

#include "display/Display.h"
#include "display/Stage.h"

namespace game::combat {

using display::TouchEvent;
using display::TouchPhase;
using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr int CAPTION_MARGIN = 20;

} // namespace

void TutorialTapHint::createChildren() {
    TutorialHint::createChildren();
    add<ui::GameTextField>(BitmapTextFormats::MEDIUM_21_WHITE, "tutorial.continue")
        ->place(Anchor::BOTTOM, {.bottom = CAPTION_MARGIN});
}

/// Another screen may lie above the duel when the hint begins: we are on no stage then.
void TutorialTapHint::waitForTap() {
    display::Display::current()->stage().addEventListener(TouchEvent::TOUCH, {this, &TutorialTapHint::handleTouch});
}

void TutorialTapHint::handleTouch(TouchEvent& event) {
    const auto& touch = event.touch();
    if (!touch.involves(combatView()))
        return;
    if (touch.phase == TouchPhase::BEGAN)
        _isPressed = !touch.isCancelled && text().alpha() == 1; // Nobody has read what is still appearing.
    else if (touch.phase == TouchPhase::ENDED && std::exchange(_isPressed, false))
        finish();
}

} // namespace game::combat
