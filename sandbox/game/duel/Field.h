#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace sandbox::duel {

/// A place on the field: the column from the left, the row from the bottom.
struct Position {
    int x = 0;
    int y = 0;
    bool operator==(const Position&) const = default;
};

/// The 36 cells of a duel by kind, and what lines they make. It knows nothing of duelists.
class Field {
public:
    static constexpr int SIZE = 6;
    static constexpr int NOTHING = 0; ///< A gap, or a cell that nobody can know yet. It makes no lines.

    /// Cells of one kind that disappear together.
    struct Group {
        int kind = NOTHING;
        std::vector<Position> cells;
        int longestLine = 0;
    };

    /// Two neighbours, the moved one first.
    using Swap = std::pair<Position, Position>;

    static bool holds(Position place) { return place.x >= 0 && place.x < SIZE && place.y >= 0 && place.y < SIZE; }
    int at(Position place) const { return _kinds[index(place)]; }
    void set(Position place, int kind) { _kinds[index(place)] = uint8_t(kind); }
    void swap(Position a, Position b);

    /// All lines of three and more; those of one kind that touch make one group.
    std::vector<Group> findGroups() const;
    /// Whether the two are neighbours and would make a line by trading places.
    bool isSwapEffective(Position a, Position b) const;
    bool hasEffectiveSwap() const { return !findEffectiveSwaps(1).empty(); }
    std::vector<Swap> findEffectiveSwaps(size_t most = SIZE * SIZE * 2) const;
    /// Cells sink into the gaps below them.
    void sink();

    bool operator==(const Field&) const = default;

private:
    static size_t index(Position place) { return size_t(place.y * SIZE + place.x); }
    bool isInLine(Position place) const;
    int countLike(Position place, int dx, int dy) const;

    std::array<uint8_t, SIZE * SIZE> _kinds{};
};

} // namespace sandbox::duel
