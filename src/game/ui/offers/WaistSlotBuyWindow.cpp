#include "game/ui/offers/WaistSlotBuyWindow.h"

#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "game/ui/buttons/PriceButton.h"
#include "game/ui/rewards/ItemSlot.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

using managers::ItemsManager;
using managers::UserManager;

namespace {

constexpr double GAP = 30;

} // namespace

WaistSlotBuyWindow::WaistSlotBuyWindow()
    : _price(ItemsManager::getInstance().unlockNextWaistSlotPrice()),
      _canPay(UserManager::getInstance().hasResources(_price)) {
    showBg = true;
    bgAlpha = 0.9;
}

void WaistSlotBuyWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    const auto column = mainGroup->add<toolkit::VerticalGroup>(GAP, toolkit::HorizontalAlign::CENTER);
    column->center();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE, "info_window.slot_buy.description");
    column->add<ResourcesView>(BitmapTextFormats::MEDIUM_36_WHITE)->setResources(_price);
    const auto slot = column->add<ItemSlot>();
    slot->setTouchable(false);

    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE,
        _canPay ? "info_window.item_buy.description" : "info_window.item_buy.show_option");
    _buyButton = column->add<PriceButton>(_canPay ? "" : "info_window.buy_resource", true);
    if (_canPay)
        _buyButton->setPrice({.resources = _price});
    _buyButton->setVisible(_canPay || UserManager::getInstance().canOpenBank(_price.getResourceId()));
    _buyButton->addEventListener(PriceButton::TRIGGERED, {this, &WaistSlotBuyWindow::buy});
}

void WaistSlotBuyWindow::updateContentRect() {
    _contentRect = _buyButton->bounds(this);
}

void WaistSlotBuyWindow::buy() {
    if (!_canPay) {
        UserManager::getInstance().openBank(_price.getResourceId());
        return;
    }
    _buyButton->setEnabled(false);
    ItemsManager::getInstance().unlockNextWaistSlot();
    close();
}

} // namespace game::ui
