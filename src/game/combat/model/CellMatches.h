#pragma once

#include "game/combat/model/FieldModel.h"

#include <functional>
#include <optional>
#include <vector>

namespace game::combat {

/// A swap that makes a line.
struct SwapHintData {
    int cellId = 0; ///< The kind that moves into its line.
    Position to;
    Position from;
};

/// What a swap would match, for marks and hints alone: the server decides what it really does.
///
/// A stone that comes to a place matches along a row or a column when at least two stones of kinds that go with it
/// stand there next to it, on both sides together. The place that it leaves doesn't count.
class CellMatches {
public:
    /// 0 is an empty place.
    using Kinds = std::function<int(Position)>;
    explicit CellMatches(Kinds cellIdAt) : _cellIdAt(std::move(cellIdAt)) {}

    /// The places of all stones that would pop, both movers at their old ones. Empty: it would do nothing.
    std::vector<Position> findForSwap(Position one, Position other) const;
    std::vector<SwapHintData> getPossibleSwaps() const;
    /// One of them by chance, if possible one that moves the preferred kind.
    std::optional<SwapHintData> findBestHint(int preferredCellId) const;

private:
    /// What a stone would match that comes from one place to another, itself included.
    std::vector<Position> findForMove(Position from, Position to) const;

    Kinds _cellIdAt;
};

} // namespace game::combat
