#pragma once

#include "game/combat/model/Position.h"
#include "proto/combat.pb.h"

#include <variant>
#include <vector>

namespace game::combat {

/// One thing that the field shows after those before it. The names are those of the log.
struct FieldActionData {
    static constexpr const char* POP_CELLS = "popCells";
    static constexpr const char* ADD_CELLS = "addCells";
    static constexpr const char* CHANGE_CELLS = "changeCells";
    static constexpr const char* REFILL_FIELD = "refillField";
    static constexpr const char* MATCH_5 = "match5";
    static constexpr const char* END_FIELD_CHANGES = "endFieldChanges";
    static constexpr const char* SWAP = "swap";
    static constexpr const char* RETURN_SWAP = "returnSwap";
    static constexpr const char* CHANGE_TURN = "changeTurn";
    static constexpr const char* START_GAME = "startGame";
    static constexpr const char* END_GAME = "endGame";

    /// Two neighbours that change places; the first one is moved by the player and passes on top.
    struct Swap {
        Position moved;
        Position other;
    };
    /// Cells of several kinds that pop together.
    using Pops = std::vector<proto::combat::fieldChanges::fieldAction::CellsPopped>;
    using Data = std::variant<std::monostate, Swap, Pops, proto::combat::fieldChanges::fieldAction::CellsAdded,
                              proto::combat::fieldChanges::fieldAction::CellsChanged,
                              proto::combat::fieldChanges::fieldAction::RefillField>;

    /// The player's doing, or his turn that begins.
    bool actorIsLeftPlayer = false;
    const char* action = "";
    Data data = {};
    /// Counts the waves of one cascade: each is heard higher than the one before.
    int fieldChangesIndex = 0;
};

} // namespace game::combat
