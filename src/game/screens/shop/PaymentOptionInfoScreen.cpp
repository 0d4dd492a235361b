#include "game/screens/shop/PaymentOptionInfoScreen.h"

#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "game/data/PaymentOptionsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/RecordImage.h"
#include "game/ui/offers/BillingOptionView.h"
#include "game/ui/offers/OfferPrice.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using data::PaymentOptionsConsts;
using toolkit::TimeController;

namespace {

constexpr double GROUPED_SCALE = 1.4; // Pictures of offers that stand side by side elsewhere are small.

std::string descriptionKeyOf(int type) {
    switch (type) {
    case PaymentOptionsConsts::TYPE_PERSONAL:
    case PaymentOptionsConsts::TYPE_PERSONAL_PICTURE:
        return "option_info.description.timer";
    case PaymentOptionsConsts::TYPE_SHOP:
    case PaymentOptionsConsts::TYPE_MESSAGE:
        return "";
    default:
        return "option_info.description.no_timer";
    }
}

} // namespace

void PaymentOptionInfoScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseOptionInfoScreen::applyParams(params);
    const auto& wanted = dynamic_cast<const Params&>(*params);
    TimeController::removeSecondsHandler({this, &PaymentOptionInfoScreen::updateTimer});
    TimeController::unregisterCountdownCompleteHandler({this, &PaymentOptionInfoScreen::closeOffer});
    const auto option = dic().getPaymentOption(wanted.optionId);
    if (!option) {
        corelib::Logger::logWarning(this, "Unknown offer " + std::to_string(wanted.optionId));
        return;
    }
    Offer offer{.option = dic().getBillingOption(wanted.optionId),
        .price = ui::priceOf(*option),
        .descriptionKey = descriptionKeyOf(option->type_id()),
        .view = ui::createBillingOptionView(wanted.optionId),
        .viewScale = option->has_group_id() ? GROUPED_SCALE : 1,
        .comesByItself = wanted.comesByItself};
    if (option->type_id() == PaymentOptionsConsts::TYPE_HEADER) {
        offer.view = platform::create<toolkit::SimpleGroup>();
        offer.view->add<ui::RecordImage>(offer.option->picture());
    }
    showOffer(std::move(offer));

    _countdown = wanted.countdown;
    if (!_countdown)
        return;
    timerText()->setVisible(true);
    TimeController::addSecondsHandler({this, &PaymentOptionInfoScreen::updateTimer});
    TimeController::registerCountdownCompleteHandler({this, &PaymentOptionInfoScreen::closeOffer}, *_countdown);
    updateTimer();
}

void PaymentOptionInfoScreen::updateTimer() {
    timerText()->setText(
        dic().getText("option_info.timer") + " " + corelib::StringUtil::secondsToTimeString(_countdown->countdown()));
}

} // namespace game::screens
