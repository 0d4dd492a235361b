#pragma once

#include "game/core/InputLock.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/screens/rating/ChaosView.h"
#include "game/screens/rating/LeagueView.h"
#include "game/screens/rating/UserRatingProgress.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

namespace game::screens {

/// All leagues as one tall ladder, and the player on it. After a duel it shows how he has moved, and closes by itself
/// unless there is something to take.
class RatingScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::RATING;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void show(platform::Callback<void()> callback) override;

protected:
    RatingScreen();
    void createChildren() override;
    void initInstance() override;
    void destroy() override;
    void completeShow() override;

private:
    void addLadder();
    void addLeagues();
    void buildAnew();

    void handleAchievements();
    void showPlayer();
    double heightOf(double rating) const;
    void showRating(double rating);

    void handleRatingChanged();
    void climbTo(int rating);
    void handleClimbed();

    std::shared_ptr<toolkit::VerticalScrollableGroup> _ladder;
    std::shared_ptr<toolkit::VerticalGroup> _leagues;
    std::shared_ptr<ChaosView> _chaos;
    std::vector<std::shared_ptr<LeagueView>> _leagueViews; ///< The highest first.
    std::shared_ptr<UserRatingProgress> _progress;

    int _deltaRating = 0;
    int _lastTopPlace = 0;
    bool _isOpeningAnimated = false; ///< What has changed is still to be shown,
    bool _isOpening = false;         ///< and is being shown.
    bool _isPlayerShown = false;
    double _shownRating = 0;
    core::InputLock _inputLock;
};

} // namespace game::screens
