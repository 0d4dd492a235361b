#include "game/screens/shop/IntervalRewardOptionInfoScreen.h"

#include "corelib/Logger.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/offers/BillingOptionView.h"
#include "game/ui/offers/OfferPrice.h"
#include "proto/dictionary/offers.pb.h"

namespace game::screens {

void IntervalRewardOptionInfoScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseOptionInfoScreen::applyParams(params);
    const int optionId = dynamic_cast<const Params&>(*params).optionId;
    const auto option = dic().getIntervalRewardOption(optionId);
    if (!option) {
        corelib::Logger::logWarning(this, "Unknown subscription " + std::to_string(optionId));
        return;
    }
    showOffer({.option = dic().getBillingOption(optionId),
        .price = ui::priceOf(*option),
        .descriptionKey = "option_info.description.subscription",
        .view = ui::createBillingOptionView(optionId)});
}

} // namespace game::screens
