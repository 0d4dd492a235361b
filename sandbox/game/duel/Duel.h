#pragma once

#include "sandbox/game/duel/Changes.h"
#include "sandbox/game/duel/Dice.h"
#include "sandbox/game/duel/Duelist.h"
#include "sandbox/game/duel/Rules.h"

#include <array>
#include <memory>

namespace sandbox::duel {

/// Why a move can't be made.
enum class Refusal {
    NONE,
    NOT_OWNER,
    WRONG_PHASE,
    INVALID_POSITION,
    NO_LINE, ///< The swap would do nothing.
    PARALYZED,
    NO_SUCH_SPELL,
    SPELL_UNAVAILABLE, ///< Silenced, cooling down, too dear, out of bounds or used up.
    IS_OVER,
};

/// How a duel begins, where that is not left to chance.
struct Opening {
    std::optional<Field> field{};
    int firstUserId = 0;
};

/// A duel by its rules, from the first field to the last blow. Whoever runs it decides when:
///
///     start();
///     while (!isOver()) {
///         startTurn();
///         if (canAct()) … any number of cast(), then swap() or nothing, when the time is up …
///         endTurn();
///     }
///
/// The same seed and the same moves give the same duel. Copies go their own ways.
class Duel {
public:
    Duel(std::shared_ptr<const Rules> rules, Duelist one, Duelist other, uint64_t seed, Opening opening = {});

    // --- What there is ---
    const Field& field() const { return _field; }
    const Duelist& duelist(int userId) const;
    const Duelist& opponentOf(int userId) const;
    /// Whose turn it is; before the first turn, who will begin.
    int ownerId() const { return _duelists[_owner].userId; }
    int turnNumber() const { return _turnNumber; }
    /// The owner may swap and cast now. False for the whole turn of one who is stunned.
    bool canAct() const { return _phase == Phase::ACTION && !isOver(); }
    bool isOver() const { return _loserId != 0; }
    int winnerId() const { return isOver() ? opponentOf(_loserId).userId : 0; }
    const Rules& rules() const { return *_rules; }

    // --- What happens ---
    /// What both bring along: told before the first turn.
    std::vector<PlayerChange> start();
    PhaseChanges startTurn();
    Refusal checkSwap(int userId, Position moved, Position other) const;
    /// Ends what the owner may do in this turn.
    TurnDone swap(Position moved, Position other);
    Refusal checkCast(int userId, const SpellKey& key, Position position) const;
    SpellCast cast(const SpellKey& key, Position position = {});
    PhaseChanges endTurn();
    /// Gives up, at any time.
    void surrender(int userId);

private:
    enum class Phase { WAITING, ACTION, DONE };

    Duelist& owner() { return _duelists[_owner]; }
    Duelist& other() { return _duelists[1 - _owner]; }
    void add(std::vector<PlayerChange>& changes, Duelist& duelist, Skill skill, int amount);
    void strike(std::vector<PlayerChange>& changes, Duelist& target, int damage);
    void popGroup(const Field::Group& group, FieldChanges& changes);
    CellsAdded fillGaps();
    void settleField(FieldChanges& changes);
    Field newField();

    std::shared_ptr<const Rules> _rules;
    std::array<Duelist, 2> _duelists;
    Field _field;
    Dice _dice;
    size_t _owner = 0;
    int _turnNumber = 0;
    Phase _phase = Phase::WAITING;
    int _loserId = 0;
};

} // namespace sandbox::duel
