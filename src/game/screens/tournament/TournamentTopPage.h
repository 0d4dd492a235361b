#pragma once

#include "game/screens/tournament/PlacesList.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

/// Who leads. It is asked for again as long as one looks.
class TournamentTopPage : public toolkit::HorizontalGroup {
protected:
    TournamentTopPage() : HorizontalGroup(40, toolkit::VerticalAlign::CENTER) {}
    void createChildren() override;
    void initInstance() override;

private:
    static constexpr int UPDATE_INTERVAL = 10;

    void handleInfo();
    void askAgain();
    void updatePlaces();

    std::shared_ptr<PlacesList> _places;
};

} // namespace game::screens
