#pragma once

#include "sandbox/game/duel/Changes.h"

namespace sandbox::duel {

/// What a move has done to the health and the shield of one duelist, as he counts it himself. The last blow has its
/// whole strength, however little was left for it.
struct Toll {
    int userId = 0;
    int effectId = 0; ///< The effect that struck or healed him at once; 0: the sum of all else.
    int wounds = 0;
    int healing = 0;
    bool isShieldBroken = false;

    static std::vector<Toll> of(const TurnDone& turn);
    static std::vector<Toll> of(const SpellCast& cast);
    static std::vector<Toll> of(const PhaseChanges& changes);
};

} // namespace sandbox::duel
