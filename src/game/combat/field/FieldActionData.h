#pragma once

#include "game/combat/model/FieldModel.h"
#include "game/combat/model/PlaybackStep.h"
#include "proto/combat.pb.h"

#include <memory>
#include <variant>
#include <vector>

namespace game::combat {

// What the field shows, one after the other.

struct FieldStart {};
/// All stones fall in.
struct FieldFill {
    FieldModel field;
};
/// Its shade comes or goes.
struct FieldTurn {
    bool isLeftPlayerTurn;
};
/// Two neighbours change places; the first one passes above the other.
struct FieldSwap {
    Position moved;
    Position other;
    bool isByLeftPlayer;
};
/// The player's last swap was refused.
struct FieldSwapReturn {};
/// Stones of one or several kinds burst together.
struct FieldPops {
    struct Pop {
        std::shared_ptr<const proto::combat::fieldChanges::fieldAction::CellsPopped> cells;
        PlaybackStep step; ///< Brings what they change to the shown players.
    };
    std::vector<Pop> pops;
    int wave; ///< Counts from 1 within a cascade: each is heard higher than the one before.
};
struct FieldNewCells {
    std::shared_ptr<const proto::combat::fieldChanges::fieldAction::CellsAdded> cells;
};
struct FieldChangedCells {
    std::shared_ptr<const proto::combat::fieldChanges::fieldAction::CellsChanged> cells;
};
/// No swap was left: all stones fall out, and others come.
struct FieldRefill {
    std::shared_ptr<const proto::combat::fieldChanges::fieldAction::RefillField> refill;
};
struct FieldMatch5 {};
/// All that one move or spell has changed has been seen.
struct FieldChangesEnd {
    PlaybackStep step;
};
struct FieldEnd {};
/// These are its stones by now. What differs is exchanged without a word.
struct FieldSettle {
    FieldModel field;
};

using FieldActionData = std::variant<FieldStart, FieldFill, FieldTurn, FieldSwap, FieldSwapReturn, FieldPops,
    FieldNewCells, FieldChangedCells, FieldRefill, FieldMatch5, FieldChangesEnd, FieldEnd, FieldSettle>;

} // namespace game::combat
