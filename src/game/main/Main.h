#pragma once

#include "launcher/IMain.h"

namespace game::main {

/// The game's entrance, for the launcher.
std::shared_ptr<launcher::IMain> createMain();
/// The same on no platform: it asks who plays.
std::shared_ptr<launcher::IMain> createDeveloperMain();

} // namespace game::main
