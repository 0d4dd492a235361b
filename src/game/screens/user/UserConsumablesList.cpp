#include "game/screens/user/UserConsumablesList.h"

#include "game/data/ItemsConsts.h"
#include "game/managers/ItemsManager.h"
#include "game/screens/user/UserConsumableView.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

#include <algorithm>

namespace game::screens {

using data::ItemsConsts;
using managers::ItemsManager;
using toolkit::HorizontalAlign;
using toolkit::VerticalGroup;
using ui::BitmapTextFormats;

namespace {

constexpr double WIDTH = 820;
constexpr double GAP = 20;

} // namespace

void UserConsumablesList::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"))->fill();

    _filled = add<VerticalGroup>(10, HorizontalAlign::CENTER);
    _filled->fill();
    _filled->margin().setTo(0, 0, 1.5 * GAP, GAP);
    _filled->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_GRADIENT, "user.consumables.title");
    const auto window = _filled->add<toolkit::VerticalScrollableGroup>();
    window->fill();
    window->setHAlign(HorizontalAlign::CENTER);
    _rows = platform::create<VerticalGroup>(GAP, HorizontalAlign::CENTER);
    _rows->setRenderByLayersEnabled(true);
    _rows->setIgnoreInvisible(false);
    _rows->addEventListener(UserConsumableView::TRIGGERED, {this, &UserConsumablesList::handleTriggered});
    window->addContentObject(_rows);

    _emptyText = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE, "user.consumables.empty");
    _emptyText->center();
}

void UserConsumablesList::initInstance() {
    SimpleGroup::initInstance();
    setWidth(WIDTH);
    fillHeight();
}

void UserConsumablesList::updateItems() {
    const auto& manager = ItemsManager::getInstance();
    auto items = manager.elixirs();
    for (int i = 0; i < ItemsConsts::COUNT_WAIST_SLOTS; ++i)
        if (const auto item = manager.getItemDataBySlot(ItemsConsts::SLOT_IDS_WAIST_FROM + i))
            items.push_back(item);
    std::ranges::stable_sort(items, ItemsManager::isBefore);

    _rows->showRecords<UserConsumableView>(items, &UserConsumableView::setItemData);
    _filled->setVisible(!items.empty());
    _emptyText->setVisible(items.empty());
}

void UserConsumablesList::setItemSlot(const std::shared_ptr<data::ItemData>& itemData, int slotId) {
    for (const auto& child : _rows->children())
        if (auto& row = static_cast<UserConsumableView&>(*child); row.itemData() == itemData)
            row.setSlotId(slotId);
}

void UserConsumablesList::handleTriggered(platform::Event& event) {
    event.stopPropagation();
    if (const auto* row = dynamic_cast<UserConsumableView*>(event.target()))
        dispatchEventWith(UserConsumableClick::TYPE, false, UserConsumableClick{row->itemData(), row->slotId()});
}

} // namespace game::screens
