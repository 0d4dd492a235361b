#include "game/screens/rating/MiniRatingsProgressScreen.h"

#include "game/dictionary/Texts.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"
#include "game/screens/rating/MiniRatings.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::screens {

using managers::RatingManager;
using managers::UserManager;
using toolkit::TimeController;
using ui::BitmapTextFormats;

namespace {

constexpr int FIRST_PLACES = 4;
constexpr int PLACES_AROUND = 3; ///< The player and one on each side.
constexpr double PLACES_GAP = 10;
constexpr double LEFT_OUT = 50;

} // namespace

void MiniRatingsProgressScreen::addContent(toolkit::VerticalGroup& column) {
    column.add<ui::GameTextField>(BitmapTextFormats::MEDIUM_60_GOLD, "mini_ratings_rewards.title");
    _places = column.add<toolkit::VerticalGroup>(PLACES_GAP);
    _time = column.add<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE);
}

void MiniRatingsProgressScreen::initInstance() {
    MiniRatingsNotice::initInstance();
    setContentReady(false);
    auto& ratings = RatingManager::getInstance();
    ratings.addEventListener(
        RatingManager::MINI_RATINGS_UPDATED, {this, &MiniRatingsProgressScreen::handleMiniRatings});
    UserManager::getInstance().addEventListener(
        UserManager::USER_INFO_CHANGED, {this, &MiniRatingsProgressScreen::updateNick});
    TimeController::addSecondsHandler({this, &MiniRatingsProgressScreen::updateTime});
    ratings.updateMiniRatings();
}

/// Places stay as they were when it opened; only its end is still to be told.
void MiniRatingsProgressScreen::handleMiniRatings() {
    if (_places->children().empty())
        showPlaces();
    setContentReady(true);
    updateTime();
    if (RatingManager::getInstance().miniRatingInfo()->is_active())
        return;
    TimeController::removeSecondsHandler(
        {this, &MiniRatingsProgressScreen::updateTime}); // The next race is another one.
    RatingManager::getInstance().removeEventListener(
        RatingManager::MINI_RATINGS_UPDATED, {this, &MiniRatingsProgressScreen::handleMiniRatings});
}

void MiniRatingsProgressScreen::showPlaces() {
    const auto& ratings = RatingManager::getInstance();
    const int count = ratings.miniRatingInfo()->top_users_size();
    const int own = ratings.findPlayerMiniRatingPlace() - 1;
    const bool isAhead = own < FIRST_PLACES;
    for (int i = 0; i < (isAhead ? std::min(FIRST_PLACES, count) : 1); ++i)
        addPlace(i);
    if (isAhead)
        return;
    _places->add<toolkit::SimpleGroup>()->setHeight(LEFT_OUT);
    const int first = std::min(count - PLACES_AROUND, own - 1);
    for (int i = first; i < first + PLACES_AROUND; ++i)
        addPlace(i);
}

void MiniRatingsProgressScreen::addPlace(int index) {
    const auto entry = MiniRatings::entryOf(RatingManager::getInstance().miniRatingInfo()->top_users(index), index + 1);
    const auto view = _places->add<PlaceView>(MiniRatings::SCORE_ICON);
    view->show(entry);
    if (entry.isPlayer)
        _playerView = view;
}

void MiniRatingsProgressScreen::updateTime() {
    const auto* info = RatingManager::getInstance().miniRatingInfo();
    _time->setText(
        getText("mini_ratings.timer") + " " + (info && info->is_active() ? MiniRatings::timeLeft() : "00:00:00"));
}

void MiniRatingsProgressScreen::updateNick() {
    if (_playerView)
        _playerView->setNick(UserManager::getInstance().nick());
}

} // namespace game::screens
