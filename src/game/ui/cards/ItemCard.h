#pragma once

#include "game/data/ItemData.h"
#include "game/ui/cards/Card.h"

namespace game::ui {

/// An item that is no spell card: a rune, a pet, a potion, a key, a chest.
class ItemCard : public Card {
public:
    void setItemData(const data::ItemData& itemData);
    /// Shown when there are several.
    void setAmount(int amount);

protected:
    ItemCard() = default;
};

} // namespace game::ui
