#include "proto/Dictionary.h"
#include "proto/tournaments.pb.h"
#include "sandbox/game/Artikuls.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Needs.h"
#include "sandbox/game/Wares.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

#include <algorithm>
#include <optional>

namespace sandbox::game {

namespace {

namespace tournaments = proto::tournaments;
using proto::common::Resources;

constexpr int64_t NEW_OFFERS_AFTER = 6 * 3'600'000;

/// What the prizes of tournaments can buy: chests at any time, and some of the rarer cards.
constexpr Ware CHESTS[] = {
    {501, 1, Resources::SHATTERS, 3}, {502, 1, Resources::SHATTERS, 13}, {503, 1, Resources::SHATTERS, 50}};
constexpr size_t CARDS = 3;
constexpr int RARE = 2; ///< The least quality.

/// Chests are numbered from 1, cards by their artikuls. Nothing when there is no such thing here.
std::optional<Ware> wareOf(const Call& call, int id) {
    if (id >= 1 && id <= int(std::size(CHESTS)))
        return CHESTS[id - 1];
    const auto card = call.server.dictionary()->itemArtikuls.find(id);
    if (!card || !isCard(*card) || qualityOf(*card) < RARE)
        return std::nullopt;
    return qualityOf(*card) == RARE ? Ware{id, 3, Resources::SHATTERS, 5} : Ware{id, 2, Resources::SHATTERS, 7};
}

/// Cards that he can use, others with time.
std::vector<int> offersFor(const Call& call) {
    std::vector<int> offers{1, 2, 3};
    auto cards = Needs(*call.server.dictionary(), call.player).cards(RARE);
    if (!cards.empty())
        std::ranges::rotate(
            cards, cards.begin() + call.server.wallMilliseconds() / NEW_OFFERS_AFTER % int(cards.size()));
    offers.insert(offers.end(), cards.begin(), cards.begin() + ptrdiff_t(std::min(cards.size(), CARDS)));
    return offers;
}

void tellOffers(Call& call, const NoRequest&, tournaments::tournamentShopGetInfo::Response& answer) {
    call.isAsking = true;
    answer.set_regen_backtimer(int((NEW_OFFERS_AFTER - call.server.wallMilliseconds() % NEW_OFFERS_AFTER) / 1'000) + 1);
    for (const int id : offersFor(call))
        if (const auto ware = wareOf(call, id))
            ware->show(*call.server.dictionary(), call.player, id, *answer.add_items());
}

/// Also what he needs no more, or what another card has pushed out: he saw it before that.
void sell(
    Call& call, const tournaments::tournamentShopBuyItem::Request& request, proto::common::DefaultResponse& answer) {
    const auto ware = wareOf(call, request.item_id());
    answer.set_error_code(ware ? ware->sellIn(call) : int(tournaments::tournamentShopBuyItem::Errors::ITEM_NOT_FOUND));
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
