#pragma once

#include "sandbox/game/duel/Duel.h"

#include <optional>
#include <string>
#include <string_view>

namespace sandbox::duel {

/// Plays for one of the two when no human does. It knows what a player sees: never the cells that are still to fall.
class Opponent {
public:
    enum class Strength {
        FORGIVING, ///< Plays along, and never finishes anybody.
        CAREFUL,   ///< Takes what is good at once.
        CUNNING,   ///< Weighs spells and swaps together, and what they leave to the other.
    };
    struct Move {
        enum class Kind { SWAP, CAST, PASS };
        Kind kind = Kind::PASS;
        Position position{}; ///< Of the moved cell, or where the spell is aimed at.
        Position other{};
        SpellKey spell{};
        int thinkingMilliseconds = 0; ///< As a person would.
    };
    /// What it shows to the other: an emotion, or words in a speech bubble.
    struct Expression {
        int emotionId = 0;
        std::string textKey{};
    };

    /// Of who has come so far in the game.
    static Strength strengthOf(int level) {
        return level <= 4 ? Strength::FORGIVING : level <= 6 ? Strength::CAREFUL : Strength::CUNNING;
    }

    /// "forgiving", "careful" or "cunning"; otherwise nothing.
    static std::optional<Strength> strengthNamed(std::string_view name);

    Opponent(int userId, Strength strength, uint64_t seed) : _userId(userId), _strength(strength), _dice(seed) {}

    /// The next move of its turn. Asked again after each cast.
    Move think(const Duel& duel);
    /// To be asked before the first turn and after each: now and then what happened moves it.
    std::optional<Expression> feel(const Duel& duel);

private:
    struct Option {
        Move move;
        double worth = 0;
    };

    std::vector<Option> weighSwaps(const Duel& duel) const;
    std::vector<Option> weighCasts(const Duel& duel) const;
    double worthOfReply(const Duel& duel, const Move& move) const;
    Move plan(const Duel& known) const;
    Move takeTheBest(const Duel& known);
    Move playAlong(const Duel& known);
    std::optional<Expression> express(const Duel& duel, int emotionId, const std::string& words);

    int _userId;
    Strength _strength;
    Dice _dice;
    int _lastHealth = -1;
    int _lastOtherHealth = -1;
    int _quietUntilTurn = 0;
};

} // namespace sandbox::duel
