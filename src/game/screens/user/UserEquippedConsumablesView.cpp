#include "game/screens/user/UserEquippedConsumablesView.h"

#include "game/data/ItemsConsts.h"
#include "game/managers/ItemsManager.h"
#include "game/ui/offers/WaistSlotBuyWindow.h"

namespace game::screens {

using data::ItemsConsts;
using managers::ItemsManager;

void UserEquippedConsumablesView::createChildren() {
    HorizontalGroup::createChildren();
    setRenderByLayersEnabled(true);
    for (int i = 0; i < ItemsConsts::COUNT_WAIST_SLOTS; ++i)
        _slots.push_back(add<ui::ItemSlot>(ItemsConsts::SLOT_IDS_WAIST_FROM + i));
    addEventListener(ui::ItemSlot::TRIGGERED, {this, &UserEquippedConsumablesView::handleTriggered});
}

void UserEquippedConsumablesView::initInstance() {
    HorizontalGroup::initInstance();
    ItemsManager::getInstance().addEventListener(
        ItemsManager::WAIST_SLOT_UNLOCKED, {this, &UserEquippedConsumablesView::updateLocks});
    updateLocks();
}

void UserEquippedConsumablesView::updateLocks() {
    for (const auto& slot : _slots)
        slot->setLocked(slot->slotId() > ItemsManager::getInstance().lastUnlockedWaistSlotId());
}

void UserEquippedConsumablesView::updateItems() {
    for (const auto& slot : _slots)
        slot->setItemData(ItemsManager::getInstance().getItemDataBySlot(slot->slotId()));
}

void UserEquippedConsumablesView::setItemData(const std::shared_ptr<data::ItemData>& itemData, int slotId) {
    for (const auto& slot : _slots)
        if (slot->slotId() == slotId)
            slot->setItemData(itemData);
}

void UserEquippedConsumablesView::handleTriggered(platform::Event& event) {
    event.stopPropagation();
    const auto* slot = dynamic_cast<ui::ItemSlot*>(event.target());
    if (!slot)
        return;
    if (slot->isLocked())
        platform::create<ui::WaistSlotBuyWindow>()->open();
    else
        dispatchEventWith(UserConsumableClick::TYPE, false, UserConsumableClick{slot->itemData(), slot->slotId()});
}

} // namespace game::screens
