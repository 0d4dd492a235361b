#pragma once

#include "game/screens/events/EventWithRewardsScreen.h"

namespace game::screens {

/// A tournament is over: what the player's place is worth.
class EventTournamentCompletitionScreen : public EventWithRewardsScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_TOURNAMENT_COMPLETITION;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    EventTournamentCompletitionScreen() = default;
    Rewards getRewards() const override;
};

} // namespace game::screens
