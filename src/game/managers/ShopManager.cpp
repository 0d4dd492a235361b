#include "game/managers/ShopManager.h"

#include "proto/items.pb.h"
#include "proto/shop.pb.h"

namespace game::managers {

namespace shop = proto::shop;

ShopManager& ShopManager::getInstance() {
    static const auto instance = platform::create<ShopManager>();
    return *instance;
}

void ShopManager::requestInfo(bool isForcingNewItems) {
    shop::shopGetInfo::Request request;
    request.set_force_regen(isForcingNewItems);
    lockItems();
    ServerRequester::ask<shop::shopGetInfo>(
        request, {this, &ShopManager::handleShopInfo}, {this, &ShopManager::handleOffersRefused}, {.isQuiet = true});
}

void ShopManager::handleShopInfo(const shop::shopGetInfo::Response& answer) {
    takeBacktimer(answer.regen_backtimer());
    _shopRegenTimer.setCountdown(answer.regen_backtimer());
    _items = readOffers(answer.items());
    _premiumItems = readOffers(answer.premium_items());
    raise(SHOP_ITEMS_CHANGED);
}

void ShopManager::buyItem(const ItemPtr& item, bool isPremium, Handler succeeded, Handler failed) {
    const bool isChest = item->typeId() == proto::items::ItemTypes::ITEM_TYPE_CHEST;
    Purchase purchase{item, isChest ? "chests" : "items", std::move(succeeded), std::move(failed)};
    if (!isPremium)
        purchase.takeFromShelf = whileAlive([this, id = item->shopItemId] {
            std::erase_if(_items, [id](const auto& each) { return each->shopItemId == id; });
        });
    if (isPremium)
        buy<shop::shopBuyPremiumItem>(purchase);
    else
        buy<shop::shopBuyItem>(purchase);
}

} // namespace game::managers
