#include "sandbox/game/duel/Field.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace sandbox::duel {

void Field::swap(Position a, Position b) {
    std::swap(_kinds[index(a)], _kinds[index(b)]);
}

std::vector<Field::Group> Field::findGroups() const {
    std::array<uint8_t, SIZE * SIZE> lengths{}; // Of the longest line through each cell.
    const auto mark = [&](Position begin, int dx, int dy) {
        const int length = 1 + countLike(begin, dx, dy);
        for (int i = 0; i < length; ++i) {
            auto& longest = lengths[index({begin.x + i * dx, begin.y + i * dy})];
            if (length >= 3)
                longest = std::max(longest, uint8_t(length));
        }
        return length;
    };
    for (int i = 0; i < SIZE; ++i) {
        for (int at = 0; at < SIZE;)
            at += mark({at, i}, 1, 0);
        for (int at = 0; at < SIZE;)
            at += mark({i, at}, 0, 1);
    }

    std::vector<Group> groups;
    for (int y = 0; y < SIZE; ++y) {
        for (int x = 0; x < SIZE; ++x) {
            if (lengths[index({x, y})] == 0)
                continue;
            Group group{.kind = at({x, y}), .cells = {}, .longestLine = 0};
            std::vector<Position> open{{x, y}};
            while (!open.empty()) {
                const Position place = open.back();
                open.pop_back();
                if (!holds(place) || lengths[index(place)] == 0 || at(place) != group.kind)
                    continue;
                group.longestLine = std::max(group.longestLine, int(std::exchange(lengths[index(place)], uint8_t(0))));
                group.cells.push_back(place);
                for (const auto& [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
                    open.push_back({place.x + dx, place.y + dy});
            }
            groups.push_back(std::move(group));
        }
    }
    return groups;
}

bool Field::isSwapEffective(Position a, Position b) const {
    if (!holds(a) || !holds(b) || std::abs(a.x - b.x) + std::abs(a.y - b.y) != 1 || at(a) == NOTHING ||
        at(b) == NOTHING)
        return false;
    Field after = *this;
    after.swap(a, b);
    return after.isInLine(a) || after.isInLine(b);
}

std::vector<Field::Swap> Field::findEffectiveSwaps(size_t most) const {
    std::vector<Swap> swaps;
    for (int i = 0; i < SIZE * SIZE && swaps.size() < most; ++i) {
        const Position place{i % SIZE, i / SIZE};
        for (const Position next : {Position{place.x + 1, place.y}, Position{place.x, place.y + 1}}) {
            if (isSwapEffective(place, next))
                swaps.emplace_back(place, next);
        }
    }
    return swaps;
}

void Field::sink() {
    for (int x = 0; x < SIZE; ++x) {
        int rest = 0;
        for (int y = 0; y < SIZE; ++y) {
            if (at({x, y}) != NOTHING)
                set({x, rest++}, at({x, y}));
        }
        for (; rest < SIZE; ++rest)
            set({x, rest}, NOTHING);
    }
}

bool Field::isInLine(Position place) const {
    return countLike(place, 1, 0) + countLike(place, -1, 0) >= 2 ||
           countLike(place, 0, 1) + countLike(place, 0, -1) >= 2;
}

int Field::countLike(Position place, int dx, int dy) const {
    const int kind = at(place);
    int count = 0;
    if (kind == NOTHING)
        return count;
    for (place = {place.x + dx, place.y + dy}; holds(place) && at(place) == kind; place = {place.x + dx, place.y + dy})
        ++count;
    return count;
}

} // namespace sandbox::duel
