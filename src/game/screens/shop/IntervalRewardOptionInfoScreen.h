#pragma once

#include "game/managers/ScreenParams.h"
#include "game/screens/shop/BaseOptionInfoScreen.h"

namespace game::screens {

/// A subscription, for so many days.
class IntervalRewardOptionInfoScreen : public BaseOptionInfoScreen {
public:
    using Params = managers::IntervalRewardOptionInfoScreenParams;

    void applyParams(std::shared_ptr<managers::BaseScreenParams> params) override;

protected:
    IntervalRewardOptionInfoScreen() = default;
};

} // namespace game::screens
