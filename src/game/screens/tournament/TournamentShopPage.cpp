#include "game/screens/tournament/TournamentShopPage.h"

#include "game/managers/TournamentShopManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/offers/ShopItem.h"

namespace game::screens {

using managers::TournamentShopManager;
using navigation::ScreenManager;
using ui::ShopItem;

void TournamentShopPage::initInstance() {
    TilesStrip::initInstance();
    addEmptyText("shop.no_offers");
    addEventListener(ShopItem::TRIGGERED, {this, &TournamentShopPage::handleItemPicked});
    TournamentShopManager::getInstance().addEventListener(
        TournamentShopManager::SHOP_ITEMS_CHANGED, {this, &TournamentShopPage::handleItemsChanged});
    showItems();
}

void TournamentShopPage::showItems() {
    show(TournamentShopManager::getInstance().items(), &ShopItem::setItemData);
}

/// What he was about to buy may be gone.
void TournamentShopPage::handleItemsChanged() {
    ScreenManager::getInstance().closeScreenByName(ScreenNames::BUY_ITEM);
    showItems();
}

void TournamentShopPage::handleItemPicked(platform::Event& event) {
    if (const auto* tile = dynamic_cast<const ShopItem*>(event.target()))
        ScreenManager::getInstance().openScreenByName(
            ScreenNames::BUY_ITEM, std::make_shared<navigation::BuyItemScreenParams>(tile->itemData(), true));
}

} // namespace game::screens
