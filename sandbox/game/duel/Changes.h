#pragma once

#include "sandbox/game/duel/Field.h"
#include "sandbox/game/duel/Skills.h"

#include <optional>
#include <utility>
#include <variant>
#include <vector>

// What a duel tells of each move: whoever replays it, in this order, sees the same duel. Duelists are named by their
// user ids.
namespace sandbox::duel {

/// A spell among those of one duelist. Those of things name the item too.
struct SpellKey {
    int spellId = 0;
    int artikulId = 0;
    bool operator==(const SpellKey&) const = default;
};

/// An effect that stays with a duelist.
struct LongEffect {
    static constexpr int ENDLESS = 50; ///< So many turns and more are never counted down.

    int id = 0; ///< Within the duel.
    int effectId = 0;
    int level = 1;
    int turnsLeft = 0;
    int casterId = 0;
    int ownerId = 0; ///< Who has it.
};

struct SpellChange {
    SpellKey key{};
    SpellSkills delta{};            ///< Added to those of the spell.
    std::optional<int> castCount{}; ///< So many are left now.
};

struct PlayerChange {
    int userId = 0;
    Skills delta{};
    Skills current{}; ///< After the change.
    int excess = 0;   ///< The last blow would have taken so much more health.
    std::vector<SpellChange> spells{};
    std::vector<int> removedEffects{}; ///< Before the added ones.
    std::vector<LongEffect> addedEffects{};
};
/// Of one step; each of the two stands there once at most.
using PlayerChanges = std::vector<PlayerChange>;

struct CellsPopped {
    int kind = Field::NOTHING;
    std::vector<Position> cells{}; ///< As they lie before anything falls.
    PlayerChanges players{};
};
struct CellsAdded {
    std::vector<std::pair<Position, int>> cells{}; ///< Where they come to rest, and their kinds.
};
struct CellsChanged {
    std::vector<Position> cells{};
    int kind = Field::NOTHING;
};
struct FieldRefilled {
    Field field{};
};
using FieldAction = std::variant<CellsPopped, CellsAdded, CellsChanged, FieldRefilled>;

struct FieldChanges {
    std::vector<FieldAction> actions{};
    bool isFiveInRow = false;
};

struct AppliedEffect {
    int effectId = 0;
    bool isOfField = false; ///< Then the id names a field effect, else a modifying one.
    PlayerChanges players{};
    FieldChanges field{};
    int longEffectId = 0;   ///< The long effect that does this, or 0.
    int delayedSpellId = 0; ///< The delayed spell that does this, or 0.
};

/// Something that answers to what happened: a rune, a gift.
struct TriggeredEffect {
    int userId = 0; ///< Whose skills change.
    int effectId = 0;
    Skills delta{};
    Skills current{};
    int excess = 0; ///< As above.
    int longEffectId = 0;
    int casterId = 0;
};

/// A swap.
struct TurnDone {
    int userId = 0;
    Position moved{};
    Position other{};
    FieldChanges field{};
    std::vector<AppliedEffect> effects{};
    std::vector<TriggeredEffect> triggered{};
};

/// A cast.
struct SpellCast {
    int userId = 0;
    SpellKey key{};
    int level = 1;
    Position position{};
    PlayerChanges players{}; ///< What it cost.
    std::vector<AppliedEffect> effects{};
    std::vector<TriggeredEffect> triggered{};
    int delay = 0; ///< Turns until it takes effect.
    int delayedSpellId = 0;
};

/// What the beginning or the end of a turn brings.
struct PhaseChanges {
    int userId = 0; ///< Whose turn it is.
    int turnNumber = 0;
    PlayerChanges players{};
    std::vector<AppliedEffect> effects{};
    std::vector<LongEffect> changedEffects{}; ///< They have fewer turns left.
    std::vector<TriggeredEffect> triggered{};
    std::vector<int> appliedDelayedSpells{};
};

} // namespace sandbox::duel
