#include "game/ui/offers/PersonalOptionInGroup.h"

#include "proto/dictionary/offers.pb.h"

namespace game::ui {

PersonalOptionInGroup::PersonalOptionInGroup(OptionPtr option) : _paymentOption(std::move(option)) {
    customSoundKeyWhenTriggered = "buy";
}

void PersonalOptionInGroup::createChildren() {
    PlainButton::createChildren();
    add<RecordImage>(_paymentOption->billing_option().picture());
}

} // namespace game::ui
