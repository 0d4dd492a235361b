#include "game/managers/ShopManager.h"

#include "proto/items.pb.h"
#include "proto/shop.pb.h"

namespace game::managers {

namespace shop = proto::shop;
using shop::CommandIds;

namespace {

constexpr int MODULE = shop::ModId::MODULE_ID;

} // namespace

ShopManager& ShopManager::getInstance() {
    static const auto instance = platform::create<ShopManager>();
    return *instance;
}

void ShopManager::requestInfo(bool isForcingNewItems) {
    shop::shopGetInfo::Request request;
    request.set_force_regen(isForcingNewItems);
    lockItems();
    ServerRequester::sendRequest<shop::shopGetInfo::Response>(
        MODULE, CommandIds::SHOP_GET_INFO, request, {this, &ShopManager::handleShopInfo});
}

void ShopManager::handleShopInfo(const shop::shopGetInfo::Response& answer) {
    if (!takeBacktimer(answer.regen_backtimer()))
        return;
    _shopRegenTimer.setCountdown(answer.regen_backtimer());
    _items = readOffers(answer.items());
    _premiumItems = readOffers(answer.premium_items());
    raise(SHOP_ITEMS_CHANGED);
}

void ShopManager::buyItem(const ItemPtr& item, bool isPremium, Handler succeeded, Handler failed) {
    const bool isChest = item->typeId() == proto::items::ItemTypes::ITEM_TYPE_CHEST;
    Purchase purchase{item, isChest ? "chests" : "items", std::move(succeeded), std::move(failed)};
    if (!isPremium)
        purchase.takeFromShelf = {this, [this, id = item->shopItemId] {
                                      std::erase_if(_items, [id](const auto& each) { return each->shopItemId == id; });
                                  }};
    const auto buy = [&]<class Message>(int commandId, const Message&) {
        typename Message::Request request;
        request.set_item_id(item->shopItemId);
        lockItems();
        ServerRequester::sendRequest<proto::common::DefaultResponse>(
            MODULE, commandId, request, answerTo(std::move(purchase), Message::Errors::Value_descriptor()));
    };
    if (isPremium)
        buy(CommandIds::SHOP_BUY_PREMIUM_ITEM, shop::shopBuyPremiumItem());
    else
        buy(CommandIds::SHOP_BUY_ITEM, shop::shopBuyItem());
}

} // namespace game::managers
