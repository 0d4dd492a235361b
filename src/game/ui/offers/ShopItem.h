#pragma once

#include "game/data/ItemData.h"
#include "game/ui/offers/OfferTile.h"

namespace game::ui {

/// An item that is sold for what one wins: a chest as it stands there, anything else as its card.
class ShopItem : public OfferTile {
public:
    using ItemPtr = std::shared_ptr<data::ItemData>;

    const ItemPtr& itemData() const { return _itemData; }
    void setItemData(const ItemPtr& itemData);

protected:
    ShopItem() = default;
    void createChildren() override;

private:
    ItemPtr _itemData;
    std::shared_ptr<RecordImage> _chestImage;
    std::shared_ptr<toolkit::SimpleGroup> _cardHolder;
};

} // namespace game::ui
