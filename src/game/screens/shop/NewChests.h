#pragma once

#include "platform/Object.h"

namespace game::screens {

/// For views that may bring the player a chest: it is opened over them, instead of waiting for the home screen.
void openNewChestsAtOnce(platform::Object& view);

} // namespace game::screens
