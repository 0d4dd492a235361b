#pragma once

#include "game/animation/AnimationManager.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// What is seen of a stone that bursts. Plays once and is gone.
class CellDestroyEffect : public toolkit::SmartDisplayObjectContainer {
public:
    /// On the stage: from here fly the projectiles.
    display::Point emittingGlobalPosition() const;

protected:
    explicit CellDestroyEffect(int cellId) : _cellId(cellId) {}
    void createChildren() override;

private:
    void applyAnimation(const animation::AnimationPtr& animation);
    void showPlainSquare();

    int _cellId;
    animation::AnimationPtr _animation;
};

} // namespace game::combat
