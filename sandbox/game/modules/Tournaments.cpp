#include "proto/Dictionary.h"
#include "proto/dictionary/items.pb.h"
#include "proto/tournaments.pb.h"
#include "sandbox/game/ChestContent.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Wares.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

#include <algorithm>

namespace sandbox::game {

namespace {

namespace tournaments = proto::tournaments;
using proto::common::Resources;

constexpr int64_t NEW_OFFERS_AFTER = 6 * 3'600'000;

/// What the prizes of tournaments can buy: chests at any time, and some of the rarer cards.
constexpr Ware OFFERS[] = {{501, 1, Resources::SHATTERS, 3}, {502, 1, Resources::SHATTERS, 13},
    {503, 1, Resources::SHATTERS, 50}, {113, 3, Resources::SHATTERS, 5}, {124, 2, Resources::SHATTERS, 7},
    {135, 2, Resources::SHATTERS, 7}, {143, 3, Resources::SHATTERS, 5}, {154, 2, Resources::SHATTERS, 7},
    {165, 2, Resources::SHATTERS, 7}, {114, 2, Resources::SHATTERS, 7}, {125, 2, Resources::SHATTERS, 7},
    {133, 3, Resources::SHATTERS, 5}, {144, 2, Resources::SHATTERS, 7}, {155, 2, Resources::SHATTERS, 7},
    {163, 3, Resources::SHATTERS, 5}, {115, 2, Resources::SHATTERS, 7}, {123, 3, Resources::SHATTERS, 5},
    {134, 2, Resources::SHATTERS, 7}, {145, 2, Resources::SHATTERS, 7}, {153, 3, Resources::SHATTERS, 5},
    {164, 2, Resources::SHATTERS, 7}};
constexpr int CHESTS = 3;
constexpr size_t SHOWN = 6;

/// Numbered from 1 by their place in the list. Cards are offered to who can use them.
std::vector<int> offersFor(Call& call) {
    const ChestContent content(*call.server.dictionary(), call.player);
    std::vector<int> offers{1, 2, 3};
    constexpr int CARDS = int(std::size(OFFERS)) - CHESTS;
    const int first = int(call.server.wallMilliseconds() / NEW_OFFERS_AFTER % CARDS);
    for (int i = 0; i < CARDS && offers.size() < SHOWN; ++i)
        if (const int card = CHESTS + (first + i) % CARDS; content.isOfUse(OFFERS[card].artikulId))
            offers.push_back(card + 1);
    return offers;
}

void tellOffers(Call& call, const NoRequest&, tournaments::tournamentShopGetInfo::Response& answer) {
    call.isAsking = true;
    answer.set_regen_backtimer(int((NEW_OFFERS_AFTER - call.server.wallMilliseconds() % NEW_OFFERS_AFTER) / 1'000) + 1);
    for (const int id : offersFor(call))
        if (call.server.dictionary()->itemArtikuls.find(OFFERS[id - 1].artikulId))
            OFFERS[id - 1].show(*call.server.dictionary(), call.player, id, *answer.add_items());
}

void sell(
    Call& call, const tournaments::tournamentShopBuyItem::Request& request, proto::common::DefaultResponse& answer) {
    // Also what he needs no more, or what another card has pushed out: he saw it before that.
    if (request.item_id() < 1 || request.item_id() > int(std::size(OFFERS))) {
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
