#pragma once

#include "game/screens/events/EventWithRewardsScreen.h"

namespace game::screens {

/// What the player gets for a payment that went wrong: the event only names the amounts.
class EventPaymentCompensationScreen : public EventWithRewardsScreen {
protected:
    EventPaymentCompensationScreen() = default;
    Rewards getRewards() const override;
};

} // namespace game::screens
