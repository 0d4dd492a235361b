#include "game/managers/TournamentShopManager.h"

#include "game/core/GameErrorsProcessor.h"
#include "game/data/ItemsUtils.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "proto/tournaments.pb.h"
#include "services/analytics/Analytics.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::managers {

namespace tournaments = proto::tournaments;
using core::GameErrorsProcessor;
using toolkit::TimeController;
using tournaments::CommandIds;

namespace {

constexpr int MODULE = tournaments::ModId::MODULE_ID;

} // namespace

TournamentShopManager& TournamentShopManager::getInstance() {
    static const auto instance = platform::create<TournamentShopManager>();
    return *instance;
}

void TournamentShopManager::handleInit() {
    updateShopInfo();
    completeInit();
}

void TournamentShopManager::updateShopInfo() {
    ItemsManager::getInstance().setEnabledCurrentContainers(false);
    ServerRequester::sendRequest<tournaments::tournamentShopGetInfo::Response>(
        MODULE, CommandIds::TOURNAMENT_SHOP_GET_INFO, {this, &TournamentShopManager::handleShopInfo});
}

void TournamentShopManager::handleShopInfo(const tournaments::tournamentShopGetInfo::Response& answer) {
    ItemsManager::getInstance().setEnabledCurrentContainers(true);
    if (answer.regen_backtimer() < 0) {
        GameErrorsProcessor::getInstance().checkForBillingErrors(answer.regen_backtimer());
        return;
    }
    const platform::Callback<void()> update{this, &TournamentShopManager::updateShopInfo};
    TimeController::unregisterCountdownCompleteHandler(update); // The new countdown counts, also when it is longer.
    if (answer.regen_backtimer() > 0)
        TimeController::registerCountdownCompleteHandler(update, corelib::CountdownData(answer.regen_backtimer()));

    std::vector<ItemPtr> items; // A new list: a view may be going through the old one.
    for (const auto& offer : answer.items()) {
        if (!offer.has_art_info())
            continue;
        items.push_back(
            std::make_shared<data::ItemData>(std::make_shared<proto::common::ArtifactInfoFull>(offer.art_info())));
        items.back()->shopItemId = offer.item_id();
    }
    std::ranges::sort(
        items, [](const auto& one, const auto& other) { return data::ItemsUtils::isBeforeInShop(*one, *other); });
    _items = std::move(items);
    raise(TOURNAMENT_SHOP_ITEMS_CHANGED);
}

void TournamentShopManager::buyItem(const ItemPtr& item, Handler succeeded, Handler failed) {
    using Answer = proto::common::DefaultResponse;
    tournaments::tournamentShopBuyItem::Request request;
    request.set_item_id(item->shopItemId);
    ItemsManager::getInstance().setEnabledCurrentContainers(false);
    ServerRequester::sendRequest<Answer>(MODULE, CommandIds::TOURNAMENT_SHOP_BUY_ITEM, request,
                                         {this, [this, item, succeeded = std::move(succeeded),
                                                 failed = std::move(failed)](Answer& answer, ClientCommand& command) {
                                              ItemsManager::getInstance().setEnabledCurrentContainers(true);
                                              if (answer.error_code() >= 0) {
                                                  handleBought(*item);
                                                  succeeded();
                                                  return;
                                              }
                                              GameErrorsProcessor::getInstance().handleServerResponseError(
                                                  this, command, answer.error_code(),
                                                  tournaments::tournamentShopBuyItem::Errors::Value_descriptor());
                                              failed();
                                          }});
}

void TournamentShopManager::handleBought(const data::ItemData& item) {
    auto properties = UserManager::getInstance().getFullUserPropertiesForLogging();
    properties.set("shop_type", "tournament");
    properties.set("item_id", item.artikulId());
    properties.set("quantity", item.currentDurab());
    item.price().addToLogProperties(properties, "spent");
    services::Analytics::event("action", "item bought", properties);
    raise(SHOP_ITEM_WAS_BOUGHT, item.shopItemId);
}

} // namespace game::managers
