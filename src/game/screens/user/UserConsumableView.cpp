#include "game/screens/user/UserConsumableView.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using toolkit::Anchor;

namespace {

constexpr double WIDTH = 760;
constexpr double PADDING = 10;
constexpr double WORDS_LEFT = 146;
constexpr double WORDS_WIDTH = 590;
constexpr double WORDS_PADDING = 16;
constexpr double ON_BELT_ALPHA = 0.4; // Like a hollow that it was taken out of.

} // namespace

void UserConsumableView::createChildren() {
    PlainButton::createChildren();
    const auto box = add<toolkit::SimpleGroup>();
    box->setWidth(WIDTH); // As high as its words are many.
    _background = box->add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"));
    _background->fill().onLayer(1);
    _slot = box->add<ui::ItemSlot>();
    _slot->place(Anchor::LEFT, {.left = 14, .top = PADDING, .bottom = PADDING}).onLayer(2);
    _description = box->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _description->setWidth(WORDS_WIDTH);
    _description->place(Anchor::LEFT, {.left = WORDS_LEFT, .top = WORDS_PADDING, .bottom = WORDS_PADDING}).onLayer(3);
}

void UserConsumableView::setItemData(const std::shared_ptr<data::ItemData>& itemData) {
    _slot->setItemData(itemData);
    _description->setTextProvider([id = itemData->artikulId()] {
        const auto artikul = dic().getItemArtikul(id);
        return artikul ? artikul->description() : std::string();
    });
    setSlotId(itemData->currentSlotId);
}

void UserConsumableView::setSlotId(int slotId) {
    _slotId = slotId;
    const bool isInBag = slotId == 0;
    _background->setColor(isInBag ? 0xFFFFFF : 0x000000);
    _background->setAlpha(isInBag ? 1 : ON_BELT_ALPHA);
}

} // namespace game::screens
