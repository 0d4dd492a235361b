#pragma once

#include "game/screens/events/EventWithRewardsScreen.h"

namespace game::screens {

/// What the player gets for a payment that went wrong: the event only names the amounts.
class EventPaymentCompensationScreen : public EventWithRewardsScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_PAYMENT_COMPENSATION;

protected:
    EventPaymentCompensationScreen() = default;
    Rewards getRewards() const override;
};

} // namespace game::screens
