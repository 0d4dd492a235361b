#include "game/ui/resources/PriceView.h"

#include "game/core/ClientPlatform.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/ui/RecordImage.h"
#include "proto/dictionary/offers.pb.h"

namespace game::ui {

using managers::BillingManager;

namespace {

constexpr double STORE_PRICE_WIDTH = 270; // Some currencies count in millions, and the smallest buttons are narrow.

} // namespace

PriceData storePriceOf(int optionId) {
    return {.storePrice = BillingManager::getInstance().getPriceStringForOption(optionId), .storeOptionId = optionId};
}

void PriceView::setPrice(const PriceData& price) {
    removeAllChildren(true);
    _storeOptionId = price.storeOptionId;
    if (_storeOptionId)
        BillingManager::getInstance().addEventListener(
            BillingManager::STORE_PRICES_CHANGED, {this, &PriceView::updateStorePrice});
    if (price.isFree()) {
        add<GameTextField>(_format, "price_button.free");
    } else if (price.storePrice.empty()) {
        add<ResourcesView>(_format, _icon)->setResources(price.resources);
    } else {
        add<AutoFitTextField>(STORE_PRICE_WIDTH, _format)->setText(price.storePrice);
        if (const auto store = dic().getSocial(core::ClientPlatform::ID))
            add<RecordImage>(store->icon());
    }
}

void PriceView::updateStorePrice() {
    if (_storeOptionId)
        setPrice(storePriceOf(_storeOptionId));
}

} // namespace game::ui
