#pragma once

#include "game/managers/RatingManager.h"
#include "game/screens/RewardsPlate.h"
#include "game/screens/rating/MiniRatingsNotice.h"
#include "game/screens/tournament/PlaceView.h"

namespace game::screens {

/// The race is over: takes what the player has won in it, and shows it.
class MiniRatingsRewardsScreen : public MiniRatingsNotice {
public:
    static constexpr const char* NAME = ScreenNames::MINI_RATINGS_REWARDS;

protected:
    MiniRatingsRewardsScreen();
    void initInstance() override;
    void addContent(toolkit::VerticalGroup& column) override;

private:
    void showRewards(int position, int points, const managers::RatingManager::Rewards& rewards);
    void handleError();

    std::shared_ptr<PlaceView> _place;
    std::shared_ptr<RewardsPlate> _rewards;
};

} // namespace game::screens
