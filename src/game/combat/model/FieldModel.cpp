#include "game/combat/model/FieldModel.h"

#include "proto/combat.pb.h"

#include <algorithm>

namespace game::combat {

FieldModel::FieldModel(const proto::combat::Field& field) {
    for (int y = 0; y < field.rows_size(); ++y)
        for (int x = 0; x < field.rows(y).cells_size(); ++x)
            set({x, y}, field.rows(y).cells(x).cell_id());
}

bool FieldModel::isWhole(const proto::combat::Field& field) {
    return field.rows_size() == NUM_LINES &&
           std::ranges::all_of(field.rows(), [](const auto& row) { return row.cells_size() == NUM_COLUMNS; });
}

void FieldModel::set(Position place, int cellId) {
    if (contains(place))
        _cellsMatrix[size_t(place.x)][size_t(place.y)] = cellId;
}

void FieldModel::swap(Position one, Position other) {
    if (contains(one) && contains(other))
        std::swap(_cellsMatrix[size_t(one.x)][size_t(one.y)], _cellsMatrix[size_t(other.x)][size_t(other.y)]);
}

bool FieldModel::fits(const proto::combat::FieldChanges& changes) const {
    const auto isThere = [this](const auto& popped) {
        const int kind = popped.cell().cell_id();
        return kind == 0 || std::ranges::all_of(popped.positions(),
                                [&](const auto& place) { return cellId(Position::of(place)) == kind; });
    };
    const auto& actions = changes.actions();
    const auto next = std::ranges::find_if(actions, [](const auto& action) { return !action.has_cells_popped(); });
    return std::all_of(actions.begin(), next, [&](const auto& action) { return isThere(action.cells_popped()); });
}

void FieldModel::apply(const proto::combat::FieldChanges& changes) {
    bool hasGaps = false;
    for (const auto& action : changes.actions()) {
        // Groups that pop together count their places as they were before any of them.
        if (!action.has_cells_popped() && std::exchange(hasGaps, false))
            closeGaps();
        if (action.has_cells_popped()) {
            for (const auto& place : action.cells_popped().positions())
                set(Position::of(place), 0);
            hasGaps = true;
        } else if (action.has_cells_added()) {
            for (const auto& added : action.cells_added().cells())
                set(Position::of(added.pos()), added.cell().cell_id());
        } else if (action.has_cells_changed()) {
            for (const auto& place : action.cells_changed().positions())
                set(Position::of(place), action.cells_changed().target_cell().cell_id());
        } else if (action.has_refill_field()) {
            *this = FieldModel(action.refill_field().new_field());
        }
    }
    if (hasGaps)
        closeGaps();
}

void FieldModel::closeGaps() {
    for (auto& column : _cellsMatrix)
        std::ranges::stable_partition(column, [](int cellId) { return cellId != 0; });
}

std::string FieldModel::toString() const {
    std::string text;
    for (int y = NUM_LINES - 1; y >= 0; --y)
        for (int x = 0; x < NUM_COLUMNS; ++x)
            text += (x ? " " : "") + std::to_string(cellId({x, y})) + (x + 1 == NUM_COLUMNS ? "\n" : "");
    return text;
}

} // namespace game::combat
