#pragma once

#include "corelib/Properties.h"
#include "game/screens/events/EventRefundDisputeScreen.h"

#include <optional>

namespace proto::main::dictionaryData {
class BillingOption;
}

namespace game::screens {

/// What the player has bought is his.
class EventPaymentSuccessScreen : public EventRefundDisputeScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_PAYMENT_SUCCESS;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    EventPaymentSuccessScreen() = default;
    void close() override;

private:
    using Price = google::protobuf::RepeatedField<int>;
    void countPayment(const proto::main::dictionaryData::BillingOption& option, const Price& price);

    std::optional<corelib::Properties> _revenue; ///< Of what was paid with money; counted when the player has seen it.
};

} // namespace game::screens
