#pragma once

#include "game/combat/field/HintPointerLayout.h"

namespace game::combat {

/// Bobs towards the edge of something that the player should look at.
class HintPointerShow : public HintPointerLayout {
public:
    /// From below towards its lower edge, or from above towards its upper one.
    void startAnimationObject(const display::DisplayObject& object, bool flipY);
    void startAnimation(display::Point globalPoint, bool flipY);
    void stopAnimation() { hide(); }

protected:
    HintPointerShow() = default;
};

} // namespace game::combat
