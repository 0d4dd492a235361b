#pragma once

#include "game/navigation/ScreenParams.h"
#include "game/screens/shop/BaseOptionInfoScreen.h"

namespace game::screens {

/// A subscription, for so many days.
class IntervalRewardOptionInfoScreen : public BaseOptionInfoScreen {
public:
    using Params = navigation::IntervalRewardOptionInfoScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    IntervalRewardOptionInfoScreen() = default;
};

} // namespace game::screens
