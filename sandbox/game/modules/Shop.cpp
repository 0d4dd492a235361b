#include "platform/Random.h"
#include "proto/Dictionary.h"
#include "proto/shop.pb.h"
#include "sandbox/game/Artikuls.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Needs.h"
#include "sandbox/game/Wares.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>

namespace sandbox::game {

namespace {

namespace shop = proto::shop;
using proto::common::Resources;

constexpr int64_t NEW_CARDS_AFTER = 8 * 3'600'000;

/// Chests and potions: there are always more.
constexpr Ware STOCK[] = {{501, 1, Resources::COINS, 200}, {502, 1, Resources::DIAMONDS, 20},
    {503, 1, Resources::DIAMONDS, 80}, {201, 3, Resources::COINS, 100}, {202, 3, Resources::COINS, 100},
    {203, 3, Resources::COINS, 150}, {204, 3, Resources::COINS, 150}};
constexpr size_t CARDS_AT_A_TIME = 3;
constexpr int COPIES = 2, COINS_FOR_COPIES = 100; ///< Of a common card; the next better one costs twice as much.

/// Cards are numbered by their artikuls, which are higher than all numbers of the stock.
Ware cardOf(const proto::Dictionary& dictionary, int artikulId) {
    const auto artikul = dictionary.itemArtikuls.find(artikulId);
    return {artikulId, COPIES, Resources::COINS, artikul ? COINS_FOR_COPIES * qualityOf(*artikul) : 0};
}

void tellOffers(Call& call, const shop::shopGetInfo::Request& request, shop::shopGetInfo::Response& answer) {
    call.isAsking = !request.force_regen();
    const int64_t now = call.server.wallMilliseconds();
    const auto dictionary = call.server.dictionary();
    Shelf& shelf = call.player.shelf;
    if (request.force_regen() || shelf.renewsAt <= now) {
        shelf = {Needs(*dictionary, call.player).cards(), now + NEW_CARDS_AFTER};
        platform::Random::shuffle(shelf.cards);
        shelf.cards.resize(std::min(shelf.cards.size(), CARDS_AT_A_TIME));
    }
    answer.set_regen_backtimer(call.server.secondsUntil(shelf.renewsAt));

    for (int i = 0; i < int(std::size(STOCK)); ++i)
        if (dictionary->itemArtikuls.find(STOCK[i].artikulId))
            STOCK[i].show(*dictionary, call.player, i + 1, *answer.add_premium_items());
    for (const int card : shelf.cards)
        cardOf(*dictionary, card).show(*dictionary, call.player, card, *answer.add_items());
}

/// Each only once.
void sellCard(Call& call, const shop::shopBuyItem::Request& request, proto::common::DefaultResponse& answer) {
    auto& cards = call.player.shelf.cards;
    const auto card = std::ranges::find(cards, request.item_id());
    if (card == cards.end()) {
        answer.set_error_code(shop::shopBuyItem::Errors::ITEM_ALREADY_BOUGHT);
        return;
    }
    answer.set_error_code(cardOf(*call.server.dictionary(), *card).sellIn(call));
    if (answer.error_code() == 0)
        cards.erase(card);
}

void sellFromStock(
    Call& call, const shop::shopBuyPremiumItem::Request& request, proto::common::DefaultResponse& answer) {
    const int offer = request.item_id(); // From 1.
    answer.set_error_code(offer >= 1 && offer <= int(std::size(STOCK))
                              ? STOCK[offer - 1].sellIn(call)
                              : shop::shopBuyPremiumItem::Errors::ITEM_NOT_FOUND);
}

} // namespace

void registerShop(GameServer& server) {
    server.on<shop::shopGetInfo>(tellOffers);
    server.on<shop::shopBuyItem>(sellCard);
    server.on<shop::shopBuyPremiumItem>(sellFromStock);
}

} // namespace sandbox::game
