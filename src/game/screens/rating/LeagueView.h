#pragma once

#include "game/managers/RatingManager.h"
#include "game/screens/rating/RatingAchievementView.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// One league on the ladder, as tall as the ratings that belong to it: what it is called, who can be had there, and the
/// achievements at their heights.
class LeagueView : public toolkit::SimpleGroup {
public:
    using Rank = managers::RatingManager::Rank;

    const managers::RankData& rankData() const { return *_rank; }
    void showCurrentState(int userRating);
    /// Where this rating stands, from the league's bottom: 0 for those below, the whole height for those above.
    double heightOf(double rating) const;

protected:
    explicit LeagueView(Rank rank) : _rank(std::move(rank)) {}
    void createChildren() override;
    void initInstance() override;

private:
    int ratingsCount() const { return _rank->upperBound - _rank->lowerBound() + 1; }
    void addBossRange();
    void addAchievements();
    void settleHeight();
    double heightForAchievements(double height) const;

    Rank _rank;
    std::vector<std::pair<int, std::shared_ptr<RatingAchievementView>>> _achievements; ///< By rating.
    std::shared_ptr<toolkit::SimpleGroup> _bossRange;
};

} // namespace game::screens
