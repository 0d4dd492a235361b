#pragma once

#include "proto/combat.pb.h"

#include <compare>

namespace game::combat {

/// A cell of the field: x from the left, y from the bottom, both 0 to 5.
struct Position {
    int x = 0;
    int y = 0;

    static Position of(const proto::combat::Position& position) { return {position.x(), position.y()}; }
    proto::combat::Position toMessage() const {
        proto::combat::Position message;
        message.set_x(x);
        message.set_y(y);
        return message;
    }

    friend auto operator<=>(const Position&, const Position&) = default;
};

} // namespace game::combat
