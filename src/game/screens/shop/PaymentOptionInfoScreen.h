#pragma once

#include "game/navigation/ScreenParams.h"
#include "game/screens/shop/BaseOptionInfoScreen.h"

namespace game::screens {

/// An offer of the bank, or one made for the player alone: then perhaps not for long, and the screen goes with it.
class PaymentOptionInfoScreen : public BaseOptionInfoScreen {
public:
    static constexpr const char* NAME = ScreenNames::PAYMENT_OPTION_INFO;
    using Params = navigation::PaymentOptionInfoScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    PaymentOptionInfoScreen() = default;

private:
    void updateTimer();

    std::optional<corelib::CountdownData> _countdown;
};

} // namespace game::screens
