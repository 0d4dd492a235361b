#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// A large name on a dark ribbon with thin golden edges, which reaches as far as the name and what else is put into the
/// column.
std::shared_ptr<toolkit::VerticalGroup> addRibbon(toolkit::Group& parent);

} // namespace game::screens
