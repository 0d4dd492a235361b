#pragma once

#include <compare>
#include <string>

namespace game::combat {

/// A place on the field: x counts from the left, y from the bottom. Also a distance between two.
struct Position {
    int x = 0;
    int y = 0;

    /// As a message tells it.
    static Position of(const auto& message) { return {message.x(), message.y()}; }

    auto operator<=>(const Position&) const = default;
    std::string toString() const { return "(" + std::to_string(x) + ", " + std::to_string(y) + ")"; }
};

} // namespace game::combat
