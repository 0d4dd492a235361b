#pragma once

#include "display/TouchEvent.h"
#include "game/combat/tutorial/TutorialHint.h"

namespace game::combat {

/// A hint that only wants to be read: any tap goes on.
class TutorialTapHint : public TutorialHint {
protected:
    using TutorialHint::TutorialHint;
    void createChildren() override;

    void waitForTap();

private:
    void handleTouch(display::TouchEvent& event);

    bool _isPressed = false;
};

} // namespace game::combat
