#pragma once

#include "game/ui/offers/ShopItem.h"
#include "game/ui/offers/TilesStrip.h"

namespace game::screens {

/// What the shop sells for resources: one shelf of it. Whatever is bought stays on offer.
class ShopItemsView : public toolkit::SimpleGroup {
protected:
    ShopItemsView() = default;
    void createChildren() override;
    void initInstance() override;

    virtual bool isOnThisShelf(const data::ItemData& item) const = 0;

private:
    void updateItems();
    void handleItemsChanged();
    void handleTriggered(platform::Event& event);

    std::shared_ptr<ui::TilesStrip> _strip;
};

class ShopChestsView : public ShopItemsView {
protected:
    ShopChestsView() = default;
    bool isOnThisShelf(const data::ItemData& item) const override;
};

class ShopConsumablesView : public ShopItemsView {
protected:
    ShopConsumablesView() = default;
    bool isOnThisShelf(const data::ItemData& item) const override;
};

} // namespace game::screens
