#include "game/screens/rating/MiniRatings.h"

#include "corelib/StringUtil.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/background/Plate.h"

namespace game::screens {

using managers::RatingManager;

namespace {

constexpr double LIGHT = 0.55;
constexpr double LIGHT_SCALE = 0.3 / 180; // For each pixel of the cup.

} // namespace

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

std::shared_ptr<display::DisplayObject> MiniRatings::addCup(toolkit::Group& column, double size) {
    const auto place = column.add<toolkit::SimpleGroup>();
    place->setSize(size, size);
    ui::addLight(*place, LIGHT).setScale(size * LIGHT_SCALE);
    place->add<ui::GameImage>("mini_ratings.cup")->setSize(size, size);
    return place;
}

} // namespace game::screens
