#pragma once

#include "game/screens/tournament/PlaceView.h"

namespace proto::rating {
class UserMiniRating;
}

namespace game::screens {

/// What the screens of the race have in common.
struct MiniRatings {
    static constexpr const char* SCORE_ICON = "mini_ratings.score";

    static PlaceView::Entry entryOf(const proto::rating::UserMiniRating& user, int place);
    /// "02:15:09": hours go on beyond a day.
    static std::string timeLeft();
    static bool isRunningWithPlayer();
    /// What one runs for, in its light.
    static std::shared_ptr<display::DisplayObject> addCup(toolkit::Group& column, double size);
};

} // namespace game::screens
