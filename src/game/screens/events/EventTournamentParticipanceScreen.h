#pragma once

#include "game/screens/events/EventWithRewardsScreen.h"

namespace game::screens {

/// A try in a tournament is over: what its score is worth.
class EventTournamentParticipanceScreen : public EventWithRewardsScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_TOURNAMENT_PARTICIPANCE;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    EventTournamentParticipanceScreen() = default;
    Rewards getRewards() const override;
};

} // namespace game::screens
