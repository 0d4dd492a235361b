#pragma once

#include "game/animation/AnimationContainer.h"

namespace game::combat {

/// A finger that shows the player what to do. Touches go through it. All points are those of the stage.
class HintPointerLayout : public toolkit::SmartDisplayObjectContainer {
protected:
    HintPointerLayout() = default;
    void createChildren() override;

    /// It appears there; upside down it points from above.
    void show(display::Point globalPoint, bool flipY = false);
    void hide();

    const std::shared_ptr<animation::AnimationContainer>& finger() const { return _finger; }

private:
    std::shared_ptr<animation::AnimationContainer> _finger;
};

} // namespace game::combat
