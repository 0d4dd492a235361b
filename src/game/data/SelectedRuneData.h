#pragma once

#include "game/data/ItemData.h"

#include <memory>

namespace game::data {

/// The rune or pet that a screen is about, and on whom it is worn.
struct SelectedRuneData {
    std::shared_ptr<ItemData> itemData;
    int cultId = 0;
    bool isEquipped() const { return cultId != 0; }
};

} // namespace game::data
