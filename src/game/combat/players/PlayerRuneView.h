#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// A rune that a player wears.
class PlayerRuneView : public toolkit::SimpleGroup {
public:
    /// Our middle on the stage: from here its projectiles fly.
    display::Point emittingGlobalPosition() const { return localToGlobal({width() / 2, height() / 2}); }

protected:
    PlayerRuneView() = default;
};

} // namespace game::combat
