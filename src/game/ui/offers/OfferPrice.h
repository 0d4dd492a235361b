#pragma once

#include "game/ui/resources/PriceView.h"

namespace proto::main::dictionaryData {
class IntervalRewardOption;
class PaymentOption;
} // namespace proto::main::dictionaryData

namespace game::ui {

/// What an offer costs: resources if it has a price in them, else money.
PriceData priceOf(const proto::main::dictionaryData::PaymentOption& option);
PriceData priceOf(const proto::main::dictionaryData::IntervalRewardOption& option);

/// As the dictionary of the moment has it.
std::string titleOfOption(int optionId);

} // namespace game::ui
