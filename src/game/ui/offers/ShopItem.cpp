#include "game/ui/offers/ShopItem.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/ui/background/Plate.h"
#include "game/ui/cards/CardsFactory.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

namespace {

constexpr double CHEST_SIZE = 380;

} // namespace

void ShopItem::createChildren() {
    OfferTile::createChildren();
    addPlate(*ground);
    _chestImage = ground->add<RecordImage>("", CHEST_SIZE);
    _chestImage->center();
    _cardHolder = ground->add<toolkit::SimpleGroup>();
    _cardHolder->center();
}

void ShopItem::setItemData(const ItemPtr& itemData) {
    if (itemData == _itemData)
        return;
    _itemData = itemData;
    const auto& artikul = *itemData->artikulDic();
    title->setTextProvider([id = itemData->artikulId()] {
        const auto known = dic().getItemArtikul(id);
        return known ? known->title() : "";
    });
    priceButton->showPrice({.resources = itemData->price()});
    _cardHolder->removeAllChildren(true);
    _chestImage->setLink(artikul.has_container() ? artikul.container().close_container_pic() : "");
    if (!artikul.has_container())
        _cardHolder->addChild(CardsFactory::createCardForItem(itemData, itemData->currentDurab()));
}

} // namespace game::ui
