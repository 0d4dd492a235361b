#pragma once

#include "game/screens/events/EventWithRewardsScreen.h"

namespace game::screens {

/// The reward for a video: the game has been waiting for it.
class EventRewardedVideoScreen : public EventWithRewardsScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_REWARDED_VIDEO;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    EventRewardedVideoScreen() = default;
};

} // namespace game::screens
