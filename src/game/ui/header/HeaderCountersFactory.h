#pragma once

#include "game/ui/header/HeaderCounter.h"

#include <string_view>

namespace game::ui {

/// By its name in `HeaderCounterTypes`; any other is refused with an error.
std::shared_ptr<HeaderCounter> createHeaderCounter(std::string_view type);

} // namespace game::ui
