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
    NOTHING_GAINED,    ///< The potion would be lost.
    IS_OVER,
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
    const Duelist& duelist(int userId) const { return _duelists[sideOf(userId)]; }
    const Duelist& opponentOf(int userId) const { return _duelists[1 - sideOf(userId)]; }
    /// Whose turn it is; before the first turn, who will begin.
    int ownerId() const { return _duelists[_owner].userId; }
    int turnNumber() const { return _turnNumber; }
    /// The owner may swap or cast now. False for the whole turn of one who is stunned, or paralysed without a spell to
    /// cast.
    bool canAct() const;
    bool isOver() const { return loserId() != 0; }
    int winnerId() const { return isOver() ? opponentOf(loserId()).userId : 0; }
    const Rules& rules() const { return *_rules; }

    // --- What happens ---
    /// What both bring along: told before the first turn.
    PlayerChanges start();
    PhaseChanges startTurn();
    Refusal checkSwap(int userId, Position moved, Position other) const;
    /// Ends what the owner may do in this turn.
    TurnDone swap(Position moved, Position other);
    /// The position counts for spells that are aimed.
    Refusal checkCast(int userId, const SpellKey& key, Position position = {}) const;
    SpellCast cast(const SpellKey& key, Position position = {});
    PhaseChanges endTurn();

    /// Gives up, at any time.
    void surrender(int userId) { _quitterId = userId; }
    /// Nothing takes health from who is invulnerable.
    void setInvulnerable(int userId, bool isInvulnerable) { _duelists[sideOf(userId)].isInvulnerable = isInvulnerable; }

    /// The same duel as far as anybody can see ahead: cells that are still to come stay unknown, and leave gaps.
    Duel foresee() const;

private:
    enum class Phase { WAITING, ACTION, DONE };
    /// Something that effects may answer to.
    struct Occurrence {
        Effect::Occasion occasion;
        size_t side; ///< Whom it happened to.
    };

    int loserId() const;
    Refusal checkTurn(int userId) const;
    /// Who is well needs no potion of health.
    bool isGainingAnything(const Spell& rule, int level, const Duelist& caster) const;
    size_t sideOf(int userId) const { return _duelists[0].userId == userId ? 0 : 1; }
    Duelist& owner() { return _duelists[_owner]; }
    Duelist& opponent() { return _duelists[1 - _owner]; }

    // What spells do.
    void wearPassives(size_t side);
    void act(const Duelist::Spell& spell, Position position, int delayedSpellId, std::vector<AppliedEffect>& applied);
    void lay(const Effect& effect, const Duelist::Spell& spell, size_t casterSide, PlayerChanges& changes);
    void changeSkills(const Skills& skills, size_t side, size_t causeSide, PlayerChanges& changes);
    void changeField(const FieldEffect& effect, Position position, FieldChanges& changes);
    void actPeriodically(PhaseChanges& changes);
    void castDelayed(PhaseChanges& changes);
    std::vector<TriggeredEffect> answer();

    // What the field does.
    void popLine(const Field::Group& line, FieldChanges& changes);
    void popCells(const std::vector<Position>& cells, FieldChanges& changes);
    void pop(Rules::Kind kind, const std::vector<Position>& cells, int gain, FieldChanges& changes);
    void useSwords(int gain, PlayerChanges& changes);
    void strike(size_t side, int damage, PlayerChanges& changes);
    void fillGaps(FieldChanges& changes);
    void settleField(FieldChanges& changes);
    Field newField();

    std::shared_ptr<const Rules> _rules;
    std::array<Duelist, 2> _duelists;
    Field _field;
    Dice _dice;
    size_t _owner = 0;
    int _turnNumber = 0;
    Phase _phase = Phase::WAITING;
    int _quitterId = 0;
    int _lastEffectId = 0; ///< Of long effects and delayed spells.
    std::vector<Occurrence> _occurrences;
    bool _isForeseeing = false;
};

} // namespace sandbox::duel
