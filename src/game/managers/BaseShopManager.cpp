#include "game/managers/BaseShopManager.h"

#include "corelib/Logger.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/data/ItemsUtils.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/IPlayerWindows.h"
#include "proto/common.pb.h"
#include "services/analytics/Analytics.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::managers {

using core::GameErrorsProcessor;
using data::ItemData;
using toolkit::TimeController;

namespace {

constexpr int REFUSED_PAUSE = 30; ///< Seconds until offers that were refused are asked for again.

} // namespace

void BaseShopManager::handleInit() {
    updateShopInfo();
    completeInit();
}

void BaseShopManager::lockItems() {
    ItemsManager::getInstance().setEnabledCurrentContainers(false);
}

void BaseShopManager::unlockItems() {
    ItemsManager::getInstance().setEnabledCurrentContainers(true);
}

void BaseShopManager::takeBacktimer(int seconds) {
    unlockItems();
    if (seconds > 0) // Else one that still waits will ask.
        TimeController::replaceCountdown({this, &BaseShopManager::updateShopInfo}, seconds);
}

/// Else the shelves stay as they are, and empty when the program has just begun.
void BaseShopManager::handleOffersRefused(int errorCode) {
    takeBacktimer(REFUSED_PAUSE);
    GameErrorsProcessor::getInstance().checkForBillingErrors(errorCode);
}

BaseShopManager::Items BaseShopManager::readOffers(
    const google::protobuf::RepeatedPtrField<proto::common::Item>& offers) {
    Items items;
    for (const auto& offer : offers) {
        if (!offer.has_art_info())
            continue;
        const auto item = std::make_shared<ItemData>(std::make_shared<ItemData::Info>(offer.art_info()));
        item->shopItemId = offer.item_id();
        if (item->artikulDic())
            items.push_back(item);
        else
            corelib::Logger::logWarning("ShopManager", "Unknown artikul " + std::to_string(item->artikulId()));
    }
    std::ranges::sort(
        items, [](const auto& one, const auto& other) { return data::ItemsUtils::isBeforeInShop(*one, *other); });
    return items;
}

void BaseShopManager::handleBought(const Purchase& purchase) {
    unlockItems();
    const ItemData& item = *purchase.item;
    corelib::Properties properties{
        {"shop_type", purchase.shopType}, {"item_id", item.artikulId()}, {"quantity", item.currentDurab()}};
    item.price().addToLogProperties(properties, "spent");
    UserProperties::sendEvent(services::Analytics::EVENT_CATEGORY_ACTION, "item bought", properties);
    purchase.takeFromShelf();
    raise(SHOP_ITEM_WAS_BOUGHT, item.shopItemId);
    purchase.succeeded();
}

/// Another one took its place while the player was buying.
void BaseShopManager::handleOfferOver() {
    navigation::IPlayerWindows::getInstance().showOfferExpired();
    updateShopInfo();
}

void BaseShopManager::handleRefused(const Purchase& purchase) {
    unlockItems();
    purchase.failed();
}

} // namespace game::managers
