#include "game/screens/user/UserConsumableView.h"

#include "proto/dictionary/items.pb.h"

namespace game::screens {

using toolkit::Anchor;

namespace {

constexpr double WIDTH = 760;
constexpr double HEIGHT = 130;
constexpr double WORDS_LEFT = 146;
constexpr double WORDS_WIDTH = 590;

} // namespace

void UserConsumableView::createChildren() {
    PlainButton::createChildren();
    const auto box = add<toolkit::SimpleGroup>();
    box->setSize(WIDTH, HEIGHT);
    _background = box->add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"));
    _background->fill().onLayer(1);
    _slot = box->add<ui::ItemSlot>();
    _slot->place(Anchor::LEFT, {.left = 14}).onLayer(2);
    _description = box->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _description->setWidth(WORDS_WIDTH);
    _description->place(Anchor::LEFT, {.left = WORDS_LEFT}).onLayer(3);
}

void UserConsumableView::setItemData(const std::shared_ptr<data::ItemData>& itemData) {
    _slot->setItemData(itemData);
    _description->setText(itemData->artikulDic() ? itemData->artikulDic()->description() : "");
    setSlotId(itemData->currentSlotId);
}

void UserConsumableView::setSlotId(int slotId) {
    _slotId = slotId;
    _background->setColor(slotId == 0 ? 0xFFFFFF : 0x000000);
}

} // namespace game::screens
