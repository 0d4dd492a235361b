#include "sandbox/game/Wares.h"

#include "proto/Amounts.h"
#include "proto/items.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

namespace sandbox::game {

namespace {

using proto::Amounts;
using proto::common::Resources;
using Skills = proto::items::ArtSkills;

int priceSkill(int resourceId) {
    switch (resourceId) {
    case Resources::COINS:
        return Skills::AS_COIN_PRICE;
    case Resources::DIAMONDS:
        return Skills::AS_DIAMOND_PRICE;
    case Resources::MARKS:
        return Skills::AS_MARK_PRICE;
    default:
        return Skills::AS_SHATTER_PRICE;
    }
}

} // namespace

void Ware::show(
    const proto::Dictionary& dictionary, const Player& player, int offerId, proto::common::Item& item) const {
    item.set_item_id(offerId);
    auto& info = *item.mutable_art_info();
    const Item* held = player.findItem(artikulId); // A card shows how far these copies bring him.
    info = artifactOf(dictionary, {.artikulId = artikulId, .count = count, .level = held ? held->level : 1});
    auto& skills = *info.mutable_art_skills();
    for (const int skill : {Skills::AS_COIN_PRICE, Skills::AS_DIAMOND_PRICE}) // What the dictionary says of one.
        Amounts::add(skills, skill, -Amounts::at(skills, skill));
    Amounts::add(skills, priceSkill(resourceId), price);
}

int Ware::sellIn(Call& call) const {
    Ledger::Amounts cost;
    Amounts::add(cost, resourceId, price);
    Ledger ledger(call.server, call.player);
    const int code = ledger.charge(cost);
    if (code == 0)
        ledger.giveItem(artikulId, count);
    return code;
}

} // namespace sandbox::game
