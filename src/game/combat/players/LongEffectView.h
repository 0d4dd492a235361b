#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// An effect that lies on a player, and for how many turns.
class LongEffectView : public toolkit::SimpleGroup {
public:
    /// Our middle on the stage: from here its projectiles fly.
    display::Point emittingGlobalPosition() const { return localToGlobal({width() / 2, height() / 2}); }

protected:
    LongEffectView() = default;
};

} // namespace game::combat
