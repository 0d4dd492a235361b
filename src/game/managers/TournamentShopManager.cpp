#include "game/managers/TournamentShopManager.h"

#include "proto/tournaments.pb.h"

namespace game::managers {

namespace tournaments = proto::tournaments;
using tournaments::CommandIds;

namespace {

constexpr int MODULE = tournaments::ModId::MODULE_ID;

} // namespace

TournamentShopManager& TournamentShopManager::getInstance() {
    static const auto instance = platform::create<TournamentShopManager>();
    return *instance;
}

void TournamentShopManager::updateShopInfo() {
    lockItems();
    ServerRequester::sendRequest<tournaments::tournamentShopGetInfo::Response>(
        MODULE, CommandIds::TOURNAMENT_SHOP_GET_INFO, {this, &TournamentShopManager::handleShopInfo});
}

void TournamentShopManager::handleShopInfo(const tournaments::tournamentShopGetInfo::Response& answer) {
    if (!takeBacktimer(answer.regen_backtimer()))
        return;
    _items = readOffers(answer.items());
    raise(SHOP_ITEMS_CHANGED);
}

void TournamentShopManager::buyItem(const ItemPtr& item, Handler succeeded, Handler failed) {
    using Message = tournaments::tournamentShopBuyItem;
    Message::Request request;
    request.set_item_id(item->shopItemId);
    lockItems();
    ServerRequester::sendRequest<proto::common::DefaultResponse>(MODULE, CommandIds::TOURNAMENT_SHOP_BUY_ITEM, request,
        answerTo({item, "tournament", std::move(succeeded), std::move(failed)}, Message::Errors::Value_descriptor()));
}

} // namespace game::managers
