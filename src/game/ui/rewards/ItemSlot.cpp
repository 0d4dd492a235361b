#include "game/ui/rewards/ItemSlot.h"

namespace game::ui {

namespace {

constexpr double SIZE = 110;
constexpr double ICON_SIZE = 76;

} // namespace

void ItemSlot::createChildren() {
    ButtonComponent::createChildren();
    _box = add<toolkit::SimpleGroup>();
    _box->setSize(SIZE, SIZE);
    const auto frame = _box->add<GameImage>("item.slot_bg");
    frame->setSize(SIZE, SIZE);
    frame->center().onLayer(1);
    _stateImage = _box->add<GameImage>("item.icon_empty");
    _stateImage->setSize(ICON_SIZE, ICON_SIZE);
    _stateImage->center().onLayer(2);
}

void ItemSlot::setLocked(bool isLocked) {
    _isLocked = isLocked;
    _stateImage->setTextureKey(isLocked ? "items.lock_icon" : "item.icon_empty");
}

void ItemSlot::setItemData(const std::shared_ptr<data::ItemData>& itemData) {
    if (itemData == this->itemData())
        return;
    if (const auto former = std::exchange(_itemView, nullptr))
        former->removeFromParent(true);
    clearTooltip();
    _stateImage->setVisible(!itemData);
    if (!itemData)
        return;
    _itemView = _box->add<ItemView>(itemData);
    _itemView->center().onLayer(3);
    if (const auto* tooltip = _itemView->tooltip())
        setTooltip(*tooltip);
}

} // namespace game::ui
