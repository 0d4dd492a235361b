#pragma once

#include "game/managers/RatingManager.h"
#include "game/screens/rating/ChaosUsersList.h"
#include "game/screens/rating/RatingAchievementView.h"

namespace game::screens {

/// The league below the highest. It has no scale: there the best stand by their places.
class ChaosView : public toolkit::SimpleGroup {
public:
    using Rank = managers::RatingManager::Rank;

    ChaosUsersList& usersList() { return *_usersList; }
    void showCurrentState(int userRating);

protected:
    /// Null: there is no such league, and only the best are shown.
    explicit ChaosView(Rank rank) : _rank(std::move(rank)) {}
    void createChildren() override;
    void initInstance() override;

private:
    Rank _rank;
    std::shared_ptr<ChaosUsersList> _usersList;
    std::vector<std::shared_ptr<RatingAchievementView>> _achievements;
};

} // namespace game::screens
