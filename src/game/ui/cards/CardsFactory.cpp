#include "game/ui/cards/CardsFactory.h"

#include "game/data/ItemData.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/cards/IntervalRewardCard.h"
#include "game/ui/cards/ItemCard.h"
#include "game/ui/cards/ResourceCard.h"
#include "game/ui/cards/SkinCard.h"
#include "game/ui/cards/SlotTicketsCard.h"
#include "game/ui/cards/UpgradableSpellCard.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

using platform::create;
using CardPtr = CardsFactory::CardPtr;
using Card3DPtr = CardsFactory::Card3DPtr;

namespace {

std::string usualBack() {
    return dic().getArt("spell_card.back_side");
}

std::string backForQuality(int qualityId) {
    const auto quality = dic().getItemQuality(qualityId);
    return quality && !quality->card_back().empty() ? quality->card_back() : usualBack();
}

} // namespace

CardPtr CardsFactory::createCardForResource(int resourceId, int amount) {
    const auto card = create<ResourceCard>();
    card->setResourceId(resourceId);
    card->setAmount(amount);
    return card;
}

Card3DPtr CardsFactory::createCard3DForResource(int resourceId, int amount) {
    return create<Card3D>(createCardForResource(resourceId, amount), backForQuality(ResourceCard::qualityId()));
}

CardPtr CardsFactory::createCardForItem(const ItemPtr& itemData, int deltaQuantity) {
    if (itemData->isEquipment()) {
        const auto card = create<UpgradableSpellCard>();
        card->setAnimateUpgradeText(false);
        card->setItemData(itemData);
        card->setDelta(deltaQuantity);
        return card;
    }
    const auto card = create<ItemCard>();
    card->setItemData(*itemData);
    card->setAmount(deltaQuantity);
    return card;
}

Card3DPtr CardsFactory::createCard3DForItem(const ItemPtr& itemData, int deltaQuantity) {
    return create<Card3D>(createCardForItem(itemData, deltaQuantity), backForQuality(itemData->qualityId()));
}

CardPtr CardsFactory::createCardForSpell(const SpellPtr& spell) {
    const auto card = create<SpellCard>();
    card->setSpell(spell);
    return card;
}

Card3DPtr CardsFactory::createCard3DForSpell(const SpellPtr& spell) {
    return create<Card3D>(createCardForSpell(spell), usualBack());
}

CardPtr CardsFactory::createCardForIntervalReward(int intervalRewardId) {
    return create<IntervalRewardCard>(intervalRewardId);
}

Card3DPtr CardsFactory::createCard3DForIntervalReward(int intervalRewardId) {
    return create<Card3D>(createCardForIntervalReward(intervalRewardId), usualBack());
}

CardPtr CardsFactory::createCardForSlotTickets(int slotTicketsCount) {
    return create<SlotTicketsCard>(slotTicketsCount);
}

Card3DPtr CardsFactory::createCard3DForSlotTickets(int slotTicketsCount) {
    return create<Card3D>(createCardForSlotTickets(slotTicketsCount), usualBack());
}

CardPtr CardsFactory::createCardForSkin(const AvatarPtr& avatar) {
    return create<SkinCard>(avatar);
}

Card3DPtr CardsFactory::createCard3DForSkin(const AvatarPtr& avatar) {
    return create<Card3D>(createCardForSkin(avatar), usualBack());
}

} // namespace game::ui
