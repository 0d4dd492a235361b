#pragma once

#include "game/combat/model/Position.h"

#include <array>
#include <string>

namespace proto::combat {
class Field;
class FieldChanges;
} // namespace proto::combat

namespace game::combat {

/// The kinds of stones on a field. 0 is an empty place, also for whatever lies outside or is unknown.
class FieldModel {
public:
    static constexpr int NUM_COLUMNS = 6;
    static constexpr int NUM_LINES = 6;
    static bool contains(Position place) {
        return place.x >= 0 && place.x < NUM_COLUMNS && place.y >= 0 && place.y < NUM_LINES;
    }

    static bool isWhole(const proto::combat::Field& field);

    FieldModel() = default;
    explicit FieldModel(const proto::combat::Field& field);

    int cellId(Position place) const { return contains(place) ? _cellsMatrix[size_t(place.x)][size_t(place.y)] : 0; }

    void swap(Position one, Position other);
    /// False when other stones lie where these would pop first.
    bool fits(const proto::combat::FieldChanges& changes) const;
    /// Pops, falls, new stones and all else, in the order in which the server tells them.
    void apply(const proto::combat::FieldChanges& changes);

    bool operator==(const FieldModel&) const = default;
    /// As one sees it, the top row first.
    std::string toString() const;

private:
    void set(Position place, int cellId);
    void closeGaps();

    std::array<std::array<int, NUM_LINES>, NUM_COLUMNS> _cellsMatrix{};
};

} // namespace game::combat
