#pragma once

#include "game/combat/animation/ArtAnimation.h"

namespace game::combat {

/// Stands by a player as long as an effect or a delayed spell lasts: it begins, goes on, and ends when it is told to.
class LoopedEffectAnimation : public ArtAnimation {
public:
    static constexpr const char* STATE_BEGIN = "begin";
    static constexpr const char* STATE_LOOP = "loop";
    static constexpr const char* STATE_END = "end";

    /// Plays its end and is gone; at once if it never arrived.
    void endAndDestroy();

protected:
    using ArtAnimation::ArtAnimation;
    void play() override;
    void handleMissing() override {} // Nobody waits for it.
};

} // namespace game::combat
