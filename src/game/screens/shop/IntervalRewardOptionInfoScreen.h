#pragma once

#include "game/navigation/ScreenParams.h"
#include "game/screens/shop/BaseOptionInfoScreen.h"

namespace game::screens {

/// A subscription, for so many days.
class IntervalRewardOptionInfoScreen : public BaseOptionInfoScreen {
public:
    static constexpr const char* NAME = ScreenNames::INTERVAL_REWARD_OPTION_INFO;
    using Params = navigation::IntervalRewardOptionInfoScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    IntervalRewardOptionInfoScreen() = default;
};

} // namespace game::screens
