#pragma once

#include "display/FrameClock.h"
#include "game/combat/field/CellView.h"
#include "game/combat/field/HintPointerLayout.h"

namespace game::combat {

/// Swipes to and fro between two points: a swap that the player can make.
class HintPointerSwipe : public HintPointerLayout {
public:
    void startHintAnimationCells(const CellView& one, const CellView& other);
    /// The first stroke goes to the right, or down.
    void startHintAnimation(display::Point globalPoint1, display::Point globalPoint2);
    void stopHintAnimation();

protected:
    HintPointerSwipe() = default;

private:
    void press();
    void swipe();
    void lift();
    void rest();

    display::Point _from;
    display::Point _to;
    display::Scheduled _next;
};

} // namespace game::combat
