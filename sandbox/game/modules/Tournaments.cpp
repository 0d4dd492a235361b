#include "proto/Dictionary.h"
#include "proto/dictionary/items.pb.h"
#include "proto/tournaments.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Wares.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

namespace sandbox::game {

namespace {

namespace tournaments = proto::tournaments;
using proto::common::Resources;

constexpr int64_t NEW_OFFERS_AFTER = 6 * 3'600'000;

/// What the prizes of tournaments can buy. Only some of it is there at a time.
constexpr Ware OFFERS[] = {{501, 1, Resources::SHATTERS, 3}, {502, 1, Resources::SHATTERS, 13},
    {503, 1, Resources::SHATTERS, 50}, {111, 2, Resources::SHATTERS, 2}, {112, 2, Resources::SHATTERS, 2},
    {121, 2, Resources::SHATTERS, 3}, {131, 1, Resources::SHATTERS, 6}, {201, 3, Resources::SHATTERS, 2}};
constexpr int SHOWN = 6;

/// Offers are numbered from 1 by their place in the list.
bool isOffered(const GameServer& server, int offerId) {
    constexpr int COUNT = int(std::size(OFFERS));
    if (offerId < 1 || offerId > COUNT)
        return false;
    const auto first = server.wallMilliseconds() / NEW_OFFERS_AFTER;
    return (offerId - 1 + COUNT - first % COUNT) % COUNT < SHOWN;
}

void tellOffers(Call& call, const NoRequest&, tournaments::tournamentShopGetInfo::Response& answer) {
    call.isAsking = true;
    answer.set_regen_backtimer(int((NEW_OFFERS_AFTER - call.server.wallMilliseconds() % NEW_OFFERS_AFTER) / 1'000) + 1);
    for (int id = 1; id <= int(std::size(OFFERS)); ++id) {
        const auto& offer = OFFERS[id - 1];
        if (!isOffered(call.server, id) || !call.server.dictionary()->itemArtikuls.find(offer.artikulId))
            continue;
        offer.show(*call.server.dictionary(), id, *answer.add_items());
    }
}

void sell(
    Call& call, const tournaments::tournamentShopBuyItem::Request& request, proto::common::DefaultResponse& answer) {
    if (!isOffered(call.server, request.item_id())) {
        answer.set_error_code(tournaments::tournamentShopBuyItem::Errors::ITEM_NOT_FOUND);
        return;
    }
    answer.set_error_code(OFFERS[request.item_id() - 1].sellIn(call));
}

} // namespace

void registerTournaments(GameServer& server) {
    server.on<tournaments::getTournamentInfo>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        call.server.world().tournament.tell(*answer.mutable_tournament_info());
    });
    server.on<tournaments::getUserTournamentInfo>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        call.server.world().tournament.tell(call.player, *answer.mutable_user_tournament_info());
    });
    server.on<tournaments::tournamentShopGetInfo>(tellOffers);
    server.on<tournaments::tournamentShopBuyItem>(sell);
}

} // namespace sandbox::game
