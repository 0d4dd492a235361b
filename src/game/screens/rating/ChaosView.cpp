#include "game/screens/rating/ChaosView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/screens/rating/LadderLayers.h"
#include "game/screens/rating/LeagueInfo.h"
#include "game/screens/rating/RatingResetRewardsView.h"
#include "proto/dictionary/progress.pb.h"

namespace game::screens {

using toolkit::Anchor;
using Sizes = LadderSizes;

void ChaosView::createChildren() {
    SimpleGroup::createChildren();
    const auto info = add<toolkit::VerticalGroup>(20);
    info->place(Anchor::TOP_LEFT, {.left = LeagueInfo::MARGIN, .top = 50, .bottom = 100});
    if (_rank)
        info->add<LeagueInfo>(_rank->ratingRank);
    info->add<RatingResetRewardsView>();

    add<ui::GameImage>("leagues.delimiter")
        ->place(Anchor::BOTTOM_RIGHT, {.right = Sizes::CENTER})
        .onLayer(LadderLayers::DELIMITERS);

    for (const auto& achievement : dic().ratingAchievementsList()) {
        if (!_rank || !_rank->isContainsRating(achievement->rating()))
            continue;
        _achievements.push_back(add<RatingAchievementView>(achievement));
        _achievements.back()->place(
            Anchor::BOTTOM_LEFT, {.left = Sizes::CENTER - RatingAchievementView::MARKER_SIZE / 2});
    }
    _usersList = add<ChaosUsersList>();
    _usersList->place(Anchor::TOP_LEFT, {.top = 150, .bottom = 200});
}

void ChaosView::initInstance() {
    SimpleGroup::initInstance();
    setWidth(Sizes::WIDTH);
}

void ChaosView::showCurrentState(int userRating) {
    for (const auto& achievement : _achievements)
        achievement->showCurrentState(userRating);
    _usersList->showTop();
}

} // namespace game::screens
