#include "game/ui/offers/BuyResourceWindow.h"

#include "corelib/Logger.h"
#include "game/core/Waiting.h"
#include "game/managers/UserProperties.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/offers/OfferPrice.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/offers.pb.h"

namespace game::ui {

using managers::BillingManager;

namespace {

constexpr double PICTURE_SIZE = 420;

} // namespace

void BuyResourceWindow::openFor(int resourceId, int amount) {
    const auto open = [resourceId](const OptionPtr& option) {
        if (option)
            platform::create<BuyResourceWindow>(option)->open();
        else
            corelib::Logger::logWarning("BuyResourceWindow", "Nobody sells resource " + std::to_string(resourceId));
    };
    const auto resource = dic().getResource(resourceId);
    auto& billing = BillingManager::getInstance();
    if (resource && resource->has_option_id()) {
        open(dic().getPaymentOption(resource->option_id()));
        return;
    }
    const auto waiting = std::make_shared<core::Waiting>();
    waiting->begin();
    const auto found = [open, waiting](const OptionPtr& option) {
        waiting->end();
        open(option);
    };
    billing.getActiveMinimalPaymentOptionForResource({&billing, found}, resourceId, amount);
}

void BuyResourceWindow::createChildren() {
    FramedWindow::createChildren();
    const int id = _option->billing_option().option_id();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE)->setTextProvider([id] { return titleOfOption(id); });
    column->add<RecordImage>(_option->billing_option().picture(), PICTURE_SIZE);
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "info_window.item_buy.description");
    const auto button = column->add<GreenPriceButton>();
    button->setTextKey("option_info.buy_button");
    button->showPrice(priceOf(*_option));
    button->customSoundKeyWhenTriggered = "buy";
    button->addEventListener(GreenPriceButton::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopImmediatePropagation();
        BillingManager::getInstance().buyPaymentOption(_option, false);
        close();
    }));
}

void BuyResourceWindow::initInstance() {
    FramedWindow::initInstance();
    managers::UserProperties::sendEvent(
        "window", "personal option", {{"option_id", _option->billing_option().option_id()}});
}

} // namespace game::ui
