#pragma once

#include "game/screens/tournament/PlaceRewardsList.h"
#include "game/screens/tournament/SeriesRewardsList.h"

namespace game::screens {

/// What places and wins bring, and where the player stands among it.
class TournamentRewardsPage : public toolkit::HorizontalGroup {
protected:
    TournamentRewardsPage() : HorizontalGroup(40, toolkit::VerticalAlign::CENTER) {}
    void createChildren() override;
    void initInstance() override;

private:
    void update();
    void updateSelection();

    std::shared_ptr<PlaceRewardsList> _places;
    std::shared_ptr<SeriesRewardsList> _series;
};

} // namespace game::screens
