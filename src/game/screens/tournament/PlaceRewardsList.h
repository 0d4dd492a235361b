#pragma once

#include "game/screens/tournament/PlaceRewardView.h"
#include "game/screens/tournament/TitledList.h"

#include <algorithm>
#include <tuple>

namespace game::screens {

/// What the places of a competition bring, the best first.
class PlaceRewardsList : public TitledList {
public:
    template <class Rewards>
    void show(const Rewards& rewards, int playerPlace) {
        std::vector<PlaceRewardView::Reward> sorted(rewards.begin(), rewards.end());
        std::ranges::sort(
            sorted, {}, [](const auto& each) { return std::tuple(each.min_position(), each.max_position()); });
        rows->showRecords<PlaceRewardView>(sorted, &PlaceRewardView::setReward);
        setPlayerPlace(playerPlace);
    }
    void setPlayerPlace(int place) {
        for (const auto& row : rows->children())
            static_cast<PlaceRewardView&>(*row).setPlayerPlace(place);
    }

protected:
    PlaceRewardsList() : TitledList(PlaceRewardView::WIDTH, "tournament.places_title") {}
};

} // namespace game::screens
