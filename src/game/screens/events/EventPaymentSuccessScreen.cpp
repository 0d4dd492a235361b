#include "game/screens/events/EventPaymentSuccessScreen.h"

#include "game/data/EventsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/SubscriptionsManager.h"
#include "game/navigation/PopupWindowManager.h"
#include "proto/dictionary/offers.pb.h"

namespace game::screens {

using managers::BillingManager;
using navigation::PopupWindowManager;

void EventPaymentSuccessScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    EventRefundDisputeScreen::applyParams(params);
    if (!event())
        return;
    const int optionId = tag(data::EventsConsts::META_PAYMENT_OPTION);
    if (const auto option = dic().getPaymentOption(optionId)) {
        countPayment(option->billing_option(), option->price());
    } else if (const auto duration = dic().getIntervalRewardOption(optionId)) {
        countPayment(duration->billing_option(), duration->price());
        count("interval reward bought",
            {{"interval_reward_id", duration->item_id()}, {"added_time", duration->duration()},
                {"total_time", managers::SubscriptionsManager::getInstance().secondsLeft(duration->item_id())}},
            "action");
    }
}

void EventPaymentSuccessScreen::countPayment(
    const proto::main::dictionaryData::BillingOption& option, const Price& price) {
    const core::ResourcesData resources(price);
    const bool isReal = resources.isZero();
    corelib::Properties properties{{"option_id", option.option_id()}, {"type", isReal ? "real" : "resources"},
        {"price", isReal ? BillingManager::getInstance().retrievePlatformPriceForLogging(option) : 0}};
    resources.addToLogProperties(properties, "price");
    properties = count("payment success", properties);
    if (isReal)
        _revenue = properties;
}

/// A chest that was bought wants to be opened now, wherever the player is.
void EventPaymentSuccessScreen::close() {
    if (const auto revenue = std::exchange(_revenue, std::nullopt))
        BillingManager::getInstance().logRevenueByProperties(*revenue);
    EventRefundDisputeScreen::close();
    managers::EventsManager::getInstance().endTurn();
    PopupWindowManager::getInstance().forceShowPopup(navigation::PopupWindowTypes::TYPE_OPEN_CHEST);
}

} // namespace game::screens
