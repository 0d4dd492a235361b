#pragma once

namespace game::data {

/// The player's slots. The belt has four of them, 7 to 10.
struct ItemsConsts {
    static constexpr int SLOT_IDS_EQUIPMENT_FROM = 1;
    static constexpr int SLOT_IDS_WAIST_FROM = 7;
    static constexpr int SLOT_IDS_BAG_FROM = 11;
    static constexpr int COUNT_WAIST_SLOTS = 4;
};

} // namespace game::data
