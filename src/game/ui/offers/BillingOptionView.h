#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// An offer or a subscription to be looked at, as it is shown where it is sold: a tile of the bank, a picture of its
/// own. Null for what has no such place, and for what the dictionary does not know.
std::shared_ptr<toolkit::SmartDisplayObjectContainer> createBillingOptionView(int billingOptionId);

} // namespace game::ui
