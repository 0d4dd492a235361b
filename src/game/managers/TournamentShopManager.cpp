#include "game/managers/TournamentShopManager.h"

#include "proto/tournaments.pb.h"

namespace game::managers {

namespace tournaments = proto::tournaments;

TournamentShopManager& TournamentShopManager::getInstance() {
    static const auto instance = platform::create<TournamentShopManager>();
    return *instance;
}

void TournamentShopManager::updateShopInfo() {
    lockItems();
    ServerRequester::ask<tournaments::tournamentShopGetInfo>({this, &TournamentShopManager::handleShopInfo},
        {this, &TournamentShopManager::handleOffersRefused}, {.isQuiet = true});
}

void TournamentShopManager::handleShopInfo(const tournaments::tournamentShopGetInfo::Response& answer) {
    takeBacktimer(answer.regen_backtimer());
    _items = readOffers(answer.items());
    raise(SHOP_ITEMS_CHANGED);
}

void TournamentShopManager::buyItem(const ItemPtr& item, Handler succeeded, Handler failed) {
    Purchase purchase{item, "tournament", std::move(succeeded), std::move(failed)};
    // Who has enough of a card now is offered others.
    purchase.takeFromShelf = {this, &TournamentShopManager::updateShopInfo};
    buy<tournaments::tournamentShopBuyItem>(purchase);
}

} // namespace game::managers
