#pragma once

#include "platform/Completion.h"

namespace game::combat {

/// Something that the picture plays and the duel waits for. Whoever shows it completes it once it has been seen.
using PlaybackStep = platform::Completion;

} // namespace game::combat
