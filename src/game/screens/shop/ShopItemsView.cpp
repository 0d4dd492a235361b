#include "game/screens/shop/ShopItemsView.h"

#include "game/managers/ShopManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "proto/items.pb.h"

namespace game::screens {

using managers::ShopManager;
using navigation::ScreenManager;

namespace {

bool isChest(const data::ItemData& item) {
    return item.typeId() == proto::items::ItemTypes::ITEM_TYPE_CHEST;
}

} // namespace

void ShopItemsView::createChildren() {
    SimpleGroup::createChildren();
    fill();
    _strip = add<ui::TilesStrip>();
    _strip->addEmptyText("shop.no_offers");
    _strip->addEventListener(ui::ShopItem::TRIGGERED, {this, &ShopItemsView::handleTriggered});
}

void ShopItemsView::initInstance() {
    SimpleGroup::initInstance();
    ShopManager::getInstance().addEventListener(
        ShopManager::SHOP_ITEMS_CHANGED, {this, &ShopItemsView::handleItemsChanged});
    updateItems();
}

void ShopItemsView::updateItems() {
    std::vector<ui::ShopItem::ItemPtr> items;
    for (const auto& item : ShopManager::getInstance().premiumItems())
        if (isOnThisShelf(*item))
            items.push_back(item);
    _strip->show(items, &ui::ShopItem::setItemData);
}

/// What the player is just looking at may not be on offer any more.
void ShopItemsView::handleItemsChanged() {
    ScreenManager::getInstance().closeScreenByName(ScreenNames::BUY_ITEM);
    updateItems();
}

void ShopItemsView::handleTriggered(platform::Event& event) {
    event.stopPropagation();
    const auto& item = dynamic_cast<const ui::ShopItem&>(*event.target()).itemData();
    ScreenManager::getInstance().openScreenByName(
        ScreenNames::BUY_ITEM, std::make_shared<navigation::BuyItemScreenParams>(item));
}

bool ShopChestsView::isOnThisShelf(const data::ItemData& item) const {
    return isChest(item);
}

bool ShopConsumablesView::isOnThisShelf(const data::ItemData& item) const {
    return !isChest(item);
}

} // namespace game::screens
