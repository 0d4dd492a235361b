#include "game/screens/rating/MiniRatings.h"

#include "corelib/StringUtil.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"

namespace game::screens {

using managers::RatingManager;

PlaceView::Entry MiniRatings::entryOf(const proto::rating::UserMiniRating& user, int place) {
    return {std::to_string(place), user.nick(), user.points(),
        user.user_id() == managers::UserManager::getInstance().userId()};
}

std::string MiniRatings::timeLeft() {
    const auto* countdown = RatingManager::getInstance().miniRatingResetBacktimer();
    return corelib::StringUtil::secondsToTimeString(countdown ? countdown->countdown() : 0);
}

bool MiniRatings::isRunningWithPlayer() {
    const auto* info = RatingManager::getInstance().miniRatingInfo();
    return info && info->is_active() && info->is_in_mini_rating();
}

} // namespace game::screens
