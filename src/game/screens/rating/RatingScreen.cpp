#include "game/screens/rating/RatingScreen.h"

#include "display/Tween.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/screens/rating/LadderLayers.h"
#include "game/screens/rating/SarvethView.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/VScale3Bar.h"

#include <algorithm>

namespace game::screens {

using display::FrameClock;
using managers::RatingManager;
using navigation::ScreenManager;
using toolkit::Anchor;
using ui::HeaderCounterTypes;
using Layers = LadderLayers;

namespace {

constexpr double ANIMATION_DELAY = 0.5;
constexpr double ANIMATION_DURATION = 1;
constexpr double AUTO_CLOSE_DELAY = 0.75;
constexpr double TOP_SPACE = 100, BOTTOM_SPACE = 50;
constexpr double ABOVE_MARKER = 80; // What lies ahead counts more.
constexpr double ABOVE_ROW = 20;

} // namespace

RatingScreen::RatingScreen() {
    setBackground("leagues.bg_image");
    setShaded();
    header.titleKey = "index.rating.label";
    header.counterTypes = {HeaderCounterTypes::PET_FOOD, HeaderCounterTypes::ONYXES, HeaderCounterTypes::COINS,
        HeaderCounterTypes::DIAMONDS};
    setPlaylist("rating");
}

void RatingScreen::createChildren() {
    BaseScreen::createChildren();
    _ladder = add<toolkit::VerticalScrollableGroup>();
    _ladder->fill();
    _ladder->setHAlign(toolkit::HorizontalAlign::CENTER);
    _ladder->contentPadding().setTo(0, 0, TOP_SPACE, BOTTOM_SPACE);
    _ladder->container()->setRenderByLayersEnabled(true);
    addLadder();
}

void RatingScreen::addLadder() {
    const auto line = platform::create<toolkit::VScale3Bar>(ui::textureOf("rating.progress_line"));
    line->fillHeight().place(Anchor::TOP, {.top = SarvethView::HEIGHT / 2}).onLayer(Layers::LINE);
    _ladder->addContentObject(line);

    _leagues = platform::create<toolkit::VerticalGroup>();
    _leagues->setIgnoreInvisible(false);
    _ladder->addContentObject(_leagues);
    addLeagues();

    const auto foot = platform::create<toolkit::SimpleGroup>();
    foot->setSize(0, 0);
    foot->place(Anchor::BOTTOM).onLayer(Layers::MARKS);
    foot->add<ui::GameImage>("leagues.user_marker")->center().onLayer(Layers::MARKS);
    _ladder->addContentObject(foot);
    _progress = platform::create<UserRatingProgress>();
    _progress->place(Anchor::BOTTOM);
    _ladder->addContentObject(_progress);
}

void RatingScreen::addLeagues() {
    const int chaosId = dic().getParameterInt("rating.id_chaos_league");
    auto ranks = RatingManager::getInstance().rankDataList();
    std::ranges::sort(ranks, std::ranges::greater(), &managers::RankData::rankId);

    _leagues->add<SarvethView>();
    _chaos = _leagues->add<ChaosView>(RatingManager::getInstance().getRankDataByRankId(chaosId));
    for (const auto& rank : ranks)
        if (rank->rankId() < chaosId)
            _leagueViews.push_back(_leagues->add<LeagueView>(rank));
}

void RatingScreen::initInstance() {
    BaseScreen::initInstance();
    dic().addEventListener(dictionary::DictionariesManager::PROCESSED, {this, &RatingScreen::buildAnew});
}

/// The leagues of another language.
void RatingScreen::buildAnew() {
    _ladder->container()->removeAllChildren(true);
    _leagueViews.clear();
    addLadder();
    if (_isPlayerShown)
        showPlayer();
    if (_inputLock)
        handleClimbed(); // Nobody is on the way any more.
}

void RatingScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    const auto* change = dynamic_cast<const navigation::RatingScreenParams*>(params.get());
    if (change && (change->deltaRating != 0 || change->lastTopPlace != 0)) {
        _isOpeningAnimated = true;
        _deltaRating = change->deltaRating;
        _lastTopPlace = change->lastTopPlace;
        header.needBackButton = false;
    }
    setContentReady(false);
    auto& ratings = RatingManager::getInstance();
    ratings.addEventListener(RatingManager::USER_RATING_VALUE_CHANGED, {this, &RatingScreen::handleRatingChanged});
    ratings.addEventListener(RatingManager::UNLOCKED_ACHIEVEMENTS_CHANGED, {this, &RatingScreen::handleAchievements});
    ratings.getOwnerRating();
    ratings.updateUnlockedRatingAchievements();
}

void RatingScreen::handleAchievements() {
    RatingManager::getInstance().removeEventListener(
        RatingManager::UNLOCKED_ACHIEVEMENTS_CHANGED, {this, &RatingScreen::handleAchievements});
    setContentReady(true);
}

void RatingScreen::destroy() {
    _inputLock.release();
    BaseScreen::destroy();
}

void RatingScreen::show(platform::Callback<void()> callback) {
    BaseScreen::show(std::move(callback));
    if (!std::exchange(_isPlayerShown, true)) // Coming back from an avatar, he finds the ladder as he left it.
        showPlayer();
}

void RatingScreen::showPlayer() {
    const int rating = RatingManager::getInstance().userRating();
    _chaos->showCurrentState(rating);
    for (const auto& league : _leagueViews)
        league->showCurrentState(rating);
    updateSize();

    const auto& row = _chaos->usersList().playerView();
    _progress->setVisible(!row);
    if (!row) {
        showRating(std::max(0, rating - std::exchange(_deltaRating, 0)));
        return;
    }
    const auto place = row->localToGlobal({0, 0});
    _ladder->scrollToPosition(_ladder->container()->globalToLocal(place).y - ABOVE_ROW);
    if (_isOpeningAnimated)
        _chaos->usersList().prepareAnimation(_lastTopPlace);
}

// --- On the way ---

/// From the ladder's foot. Who is in the league of chaos or above stands at the end of the scale.
double RatingScreen::heightOf(double rating) const {
    double height = 0;
    for (const auto& league : _leagueViews)
        height += league->heightOf(rating);
    return height;
}

void RatingScreen::showRating(double rating) {
    _shownRating = rating;
    const double height = heightOf(rating);
    _progress->setRating(int(rating));
    _progress->setHeight(height);
    const double foot = _ladder->container()->height() - BOTTOM_SPACE;
    _ladder->scrollToPosition(foot - height - ABOVE_MARKER);
}

void RatingScreen::completeShow() {
    BaseScreen::completeShow();
    if (!std::exchange(_isOpeningAnimated, false))
        return;
    _isOpening = true;
    if (!_chaos->usersList().playerView()) {
        climbTo(RatingManager::getInstance().userRating());
        return;
    }
    _inputLock = core::Core::game().inputLocks().lock();
    _chaos->usersList().startAnimation({this, &RatingScreen::handleClimbed});
}

void RatingScreen::handleRatingChanged() {
    if (_isPlayerShown && !_chaos->usersList().playerView())
        climbTo(RatingManager::getInstance().userRating());
}

/// Another change on the way takes over from where he is now.
void RatingScreen::climbTo(int rating) {
    _inputLock = core::Core::game().inputLocks().lock();
    FrameClock::game().removeTweens(_progress.get());
    FrameClock::game()
        .tween(_progress, ANIMATION_DURATION, display::TransitionFunctions::quadInOut)
        .animate([this] { return _shownRating; }, [this](double value) { showRating(value); }, rating)
        .delay(ANIMATION_DELAY)
        .onComplete({this, &RatingScreen::handleClimbed});
}

void RatingScreen::handleClimbed() {
    const bool isOpening = std::exchange(_isOpening, false);
    if (isOpening && RatingManager::getInstance().allRewardsTaken()) {
        FrameClock::game().delayCall({this, &RatingScreen::close}, AUTO_CLOSE_DELAY);
        return; // Nothing is to be done here: the lock goes with the screen.
    }
    if (isOpening) {
        header.needBackButton = true;
        ScreenManager::getInstance().setBackButtonVisible(true);
    }
    _inputLock.release();
}

} // namespace game::screens
