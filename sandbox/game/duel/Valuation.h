#pragma once

#include "sandbox/game/duel/Duel.h"

namespace sandbox::duel {

/// How good a duel stands for one of the two, measured in points of health.
class Valuation {
public:
    static constexpr double VICTORY = 1000;

    static double of(const Duel& duel, int userId);
    /// What a cast usually brings: mana is saved for it.
    static double ofCast(const Spell& spell, int level);

private:
    static double of(const Duelist& duelist, const Rules& rules);
    static double ofMana(const Duelist& duelist, const Rules& rules);
    static double ofEffect(const Effect& effect, int level, const Skills& skills, int turns);
};

} // namespace sandbox::duel
