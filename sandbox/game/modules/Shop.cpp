#include "proto/Dictionary.h"
#include "proto/dictionary/items.pb.h"
#include "proto/shop.pb.h"
#include "sandbox/game/GameServer.h"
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
/// Cards: some of them at a time, and each only once.
constexpr Ware CARDS[] = {{111, 2, Resources::COINS, 150}, {112, 2, Resources::COINS, 150},
    {113, 2, Resources::COINS, 150}, {114, 2, Resources::COINS, 150}, {121, 2, Resources::COINS, 200},
    {131, 1, Resources::DIAMONDS, 10}};
constexpr int CARDS_AT_A_TIME = 3;
constexpr int FIRST_CARD = 101; ///< Offers before it are of the stock.

bool isOffered(const Shelf& shelf, int cardOffer) {
    const int count = int(std::size(CARDS));
    return cardOffer >= 0 && cardOffer < count && (cardOffer - shelf.firstCard + count) % count < CARDS_AT_A_TIME;
}

void tellOffers(Call& call, const shop::shopGetInfo::Request& request, shop::shopGetInfo::Response& answer) {
    call.isAsking = !request.force_regen();
    const int64_t now = call.server.wallMilliseconds();
    Shelf& shelf = call.player.shelf;
    if (request.force_regen() || shelf.until <= now)
        shelf = {(shelf.firstCard + CARDS_AT_A_TIME) % int(std::size(CARDS)), now + NEW_CARDS_AFTER};
    answer.set_regen_backtimer(int((shelf.until - now + 999) / 1'000));

    const auto dictionary = call.server.dictionary();
    const auto show = [&](int offerId, const Ware& ware, auto& items) {
        if (dictionary->itemArtikuls.find(ware.artikulId))
            ware.show(*dictionary, call.player, offerId, *items.Add());
    };
    for (int i = 0; i < int(std::size(STOCK)); ++i)
        show(i + 1, STOCK[i], *answer.mutable_premium_items());
    for (int i = 0; i < int(std::size(CARDS)); ++i)
        if (isOffered(shelf, i) && std::ranges::find(shelf.sold, i) == shelf.sold.end())
            show(FIRST_CARD + i, CARDS[i], *answer.mutable_items());
}

void sellCard(Call& call, const shop::shopBuyItem::Request& request, proto::common::DefaultResponse& answer) {
    using Errors = shop::shopBuyItem::Errors;
    Shelf& shelf = call.player.shelf;
    const int card = std::max(request.item_id(), 0) - FIRST_CARD;
    if (!isOffered(shelf, card) || std::ranges::find(shelf.sold, card) != shelf.sold.end()) {
        answer.set_error_code(isOffered(shelf, card) ? Errors::ITEM_ALREADY_BOUGHT : Errors::ITEM_NOT_FOUND);
        return;
    }
    answer.set_error_code(CARDS[card].sellIn(call));
    if (answer.error_code() == 0)
        shelf.sold.push_back(card);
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
