#include "game/ui/offers/OfferPrice.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/offers.pb.h"

namespace game::ui {

namespace {

template <class Option>
PriceData priceOfAny(const Option& option) {
    return option.price().empty() ? storePriceOf(option.billing_option().option_id())
                                  : PriceData{.resources = core::ResourcesData(option.price())};
}

} // namespace

PriceData priceOf(const proto::main::dictionaryData::PaymentOption& option) {
    return priceOfAny(option);
}

PriceData priceOf(const proto::main::dictionaryData::IntervalRewardOption& option) {
    return priceOfAny(option);
}

std::string titleOfOption(int optionId) {
    const auto option = dic().getBillingOption(optionId);
    return option ? option->title() : "";
}

} // namespace game::ui
