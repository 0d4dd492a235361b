#pragma once

#include "game/screens/BaseScreen.h"
#include "game/screens/RewardsPlate.h"
#include "game/screens/settings/ReceivedGains.h"

namespace game::screens {

struct PromoCodeRewardsScreenParams : navigation::BaseScreenParams {
    explicit PromoCodeRewardsScreenParams(std::shared_ptr<ReceivedGains> received) : gains(std::move(received)) {}

    std::shared_ptr<ReceivedGains> gains;
};

/// What a promo code has brought, as cards. The server sends it piece by piece: what is still on its way joins the
/// others when it arrives.
class PromoCodeRewardsScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::PROMO_CODE_REWARDS;
    using Params = PromoCodeRewardsScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    PromoCodeRewardsScreen();
    void createChildren() override;

private:
    void addCard(const ReceivedGains::Gain& gain);

    std::shared_ptr<RewardsPlate> _rewards;
    std::shared_ptr<ReceivedGains> _gains;
};

} // namespace game::screens
