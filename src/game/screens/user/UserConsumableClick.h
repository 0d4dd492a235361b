#pragma once

#include "game/data/ItemData.h"

namespace game::screens {

/// The player has tapped a potion, in the list or on the belt.
struct UserConsumableClick {
    static constexpr std::string_view TYPE = "UserConsumableClicked";

    std::shared_ptr<data::ItemData> itemData; ///< Null for a free place on the belt.
    int slotId;                               ///< Of the belt; 0 in the bag.
};

} // namespace game::screens
