#pragma once

#include "game/managers/PersonalOptionData.h"
#include "platform/Callback.h"

namespace game::ui {

/// Puts an offer before the player, as suits it: with all of its group, as a picture, or on the screen that sells it.
/// Calls when that is closed; false when nothing opens.
bool showPersonalOption(const managers::PersonalOptionData& option, platform::Callback<void()> closed);

} // namespace game::ui
