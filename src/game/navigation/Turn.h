#pragma once

#include "platform/Completion.h"

namespace game::navigation {

/// Something is before the player: nothing else comes by itself until the turn is completed.
///
/// Whoever opens a screen or a window gives a copy to its callback and completes it there. However else it ends
/// (replaced, closed while it loads, thrown away with the session), the last copy goes with it, and the turn too.
using Turn = platform::Completion;

} // namespace game::navigation
