#pragma once

#include "game/combat/animation/PetAnimation.h"
#include "game/combat/players/BaseSpellView.h"

namespace game::combat {

/// A pet at its master's feet. Tapped, it is cast like a spell; without an animation there is nothing to tap.
class PetView : public BaseSpellView {
protected:
    PetView() = default;
    void initInstance() override;
    void showView() override;
    void handleSpellChanged() override;

private:
    /// It can be touched where it is seen.
    void updateHitArea();

    std::shared_ptr<PetAnimation> _animation;
};

} // namespace game::combat
