#include "game/combat/model/CellMatches.h"

#include "game/dictionary/DictionariesManager.h"
#include "platform/Random.h"
#include "proto/dictionary/duel.pb.h"

#include <algorithm>

namespace game::combat {

namespace {

constexpr size_t SHORTEST_LINE = 3;
constexpr Position LEFT{-1, 0}, RIGHT{1, 0}, DOWN{0, -1}, UP{0, 1};

} // namespace

std::vector<Position> CellMatches::findForMove(Position from, Position to) const {
    const auto kind = dic().getCell(_cellIdAt(from));
    if (!kind)
        return {};
    const auto matches = [&](Position place) {
        const auto& group = kind->cell_group();
        return FieldModel::contains(place) && place != from &&
               std::find(group.begin(), group.end(), _cellIdAt(place)) != group.end();
    };
    std::vector<Position> cells;
    for (const auto& axis : {std::pair(LEFT, RIGHT), std::pair(DOWN, UP)}) {
        std::vector<Position> line{from};
        for (const Position step : {axis.first, axis.second})
            for (Position place{to.x + step.x, to.y + step.y}; matches(place); place.x += step.x, place.y += step.y)
                line.push_back(place);
        if (line.size() >= SHORTEST_LINE)
            cells.insert(cells.end(), line.begin(), line.end());
    }
    return cells;
}

std::vector<Position> CellMatches::findForSwap(Position one, Position other) const {
    auto cells = findForMove(one, other);
    const auto others = findForMove(other, one);
    cells.insert(cells.end(), others.begin(), others.end());
    return cells;
}

std::vector<SwapHintData> CellMatches::getPossibleSwaps() const {
    std::vector<SwapHintData> swaps;
    const auto tryMove = [&](Position from, Position to) {
        if (!findForMove(from, to).empty())
            swaps.push_back({_cellIdAt(from), to, from});
    };
    for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
        for (int y = 0; y < FieldModel::NUM_LINES; ++y)
            for (const Position neighbour : {Position{x + 1, y}, Position{x, y + 1}})
                if (FieldModel::contains(neighbour) && _cellIdAt({x, y}) && _cellIdAt(neighbour)) {
                    tryMove(neighbour, {x, y});
                    tryMove({x, y}, neighbour);
                }
    return swaps;
}

std::optional<SwapHintData> CellMatches::findBestHint(int preferredCellId) const {
    auto swaps = getPossibleSwaps();
    if (swaps.empty())
        return {};
    std::rotate(swaps.begin(), swaps.begin() + platform::Random::below(int(swaps.size())), swaps.end());
    const auto preferred = std::find_if(
        swaps.begin(), swaps.end(), [&](const SwapHintData& swap) { return swap.cellId == preferredCellId; });
    return preferred == swaps.end() ? swaps.front() : *preferred;
}

} // namespace game::combat
