#pragma once

#include "game/combat/field/HintPointerLayout.h"

namespace game::combat {

/// Taps on something, again and again.
class HintPointerTap : public HintPointerLayout {
public:
    /// On its middle.
    void startAnimationObject(const display::DisplayObject& object, bool flipY = false);
    void startAnimation(display::Point globalPoint, bool flipY);
    void stopAnimation() { hide(); }

protected:
    HintPointerTap() = default;

private:
    void press();
    void lift();
};

} // namespace game::combat
