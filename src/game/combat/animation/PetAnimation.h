#pragma once

#include "game/combat/animation/ArtAnimation.h"

namespace game::combat {

/// A pet that rests, or is ready to help. It never ends by itself.
class PetAnimation : public ArtAnimation {
public:
    void setActive(bool isActive);

protected:
    using ArtAnimation::ArtAnimation;
    void play() override;
    void handleMissing() override {}

private:
    void playLoop();

    bool _isActive = false;
};

} // namespace game::combat
