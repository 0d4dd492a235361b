#pragma once

#include "game/screens/events/EventWithRewardsScreen.h"

namespace game::screens {

/// What a subscription has brought, of several days at once if need be.
class EventSubscriptionRewardScreen : public EventWithRewardsScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_SUBSCRIPTION_REWARD;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    EventSubscriptionRewardScreen() = default;
    Rewards getRewards() const override;
};

} // namespace game::screens
