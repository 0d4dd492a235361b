#pragma once

#include "sandbox/game/duel/Opponent.h"

#include <map>

namespace sandbox::duel {

/// A whole duel between two opponents under the eyes of a referee, to see how the game plays.
class Trial {
public:
    static constexpr int MOST_TURNS = 200;

    struct Side {
        Duelist duelist{};
        Opponent::Strength strength = Opponent::Strength::CUNNING;
    };
    struct Outcome {
        int winner = 0; ///< 0 or 1.
        int first = 0;  ///< Who moved first.
        int turns = 0;
        double minutes = 0;
        std::array<int, 2> healthLeft{};
        int lastTurnTook = 0;                      ///< From the loser, in percent of his full health.
        std::array<std::map<int, int>, 2> casts{}; ///< How often, by spell.
        int fives = 0;
        int expressions = 0; ///< What they showed and said.
    };

    /// Throws `FoulPlay` when a rule is broken, or the duel doesn't end.
    static Outcome play(std::shared_ptr<const Rules> rules, std::array<Side, 2> sides, uint64_t seed);
};

} // namespace sandbox::duel
