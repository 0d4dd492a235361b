#pragma once

#include "game/managers/PersonalOptionData.h"
#include "platform/Callback.h"

namespace game::ui {

class LayoutPopupContainer;

/// Puts an offer before the player, as suits it: with all of its group, as a picture, or on the screen that sells it.
void showPersonalOption(const managers::PersonalOptionData& option);

/// The window for it. Null when it has none: the screen that sells it opens instead, or the dictionary does not know
/// it.
std::shared_ptr<LayoutPopupContainer> createPersonalOptionWindow(const managers::PersonalOptionData& option);
/// False when it does not open.
bool openPersonalOptionScreen(const managers::PersonalOptionData& option, platform::Callback<void()> closed);

} // namespace game::ui
