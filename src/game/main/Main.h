#pragma once

#include "launcher/IMain.h"

namespace game::main {

/// The game's entrance, for the launcher.
std::shared_ptr<launcher::IMain> createMain();

} // namespace game::main
