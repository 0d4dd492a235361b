#include "game/screens/rating/LeagueView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/screens/rating/AvailableAvatarsView.h"
#include "game/screens/rating/LadderLayers.h"
#include "game/screens/rating/LeagueInfo.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/VScale3Bar.h"

#include <algorithm>
#include <cmath>

namespace game::screens {

using toolkit::Anchor;
using Layers = LadderLayers;
using Sizes = LadderSizes;

namespace {

constexpr double PIXELS_BY_RATING = 1.3;
constexpr double ACHIEVEMENTS_SPACE = 130;
constexpr double BOSS_LABEL_DISTANCE = 235; // Nearer lies the player's own rating, just when the boss awaits him.
constexpr uint32_t BOSS_COLOR = 0xFF2244;

} // namespace

void LeagueView::createChildren() {
    SimpleGroup::createChildren();
    add<LeagueInfo>(_rank->ratingRank)->place(Anchor::LEFT, {.left = LeagueInfo::MARGIN});
    add<ui::GameImage>("leagues.delimiter")
        ->place(Anchor::BOTTOM_RIGHT, {.right = Sizes::CENTER})
        .onLayer(Layers::DELIMITERS);
    addAchievements();
    if (_rank->ratingRank->boss_rating_range() > 0)
        addBossRange();
}

/// The red stretch below the league's upper end, where its boss may be met.
void LeagueView::addBossRange() {
    _bossRange = add<toolkit::SimpleGroup>();
    _bossRange->place(Anchor::TOP);
    const auto bar = _bossRange->add<toolkit::VScale3Bar>(ui::textureOf("rating.boss_range"));
    bar->setColor(BOSS_COLOR);
    bar->fillHeight().place(Anchor::TOP).onLayer(Layers::BOSS_RANGE);

    const auto label = add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_GRADIENT, "matcher.boss");
    label->setColor(BOSS_COLOR);
    label->place(Anchor::TOP_RIGHT, {.right = Sizes::CENTER + BOSS_LABEL_DISTANCE, .top = 5}).onLayer(Layers::NUMBERS);
}

void LeagueView::addAchievements() {
    for (const auto& achievement : dic().ratingAchievementsList()) {
        if (!_rank->isContainsRating(achievement->rating()))
            continue;
        const auto view = add<RatingAchievementView>(achievement);
        _achievements.emplace_back(achievement->rating(), view);
    }
}

void LeagueView::initInstance() {
    SimpleGroup::initInstance();
    setWidth(Sizes::WIDTH);
    updateSize();
    settleHeight();
}

void LeagueView::settleHeight() {
    const double count = ratingsCount();
    const double height = heightForAchievements(std::max(this->height(), count * PIXELS_BY_RATING));
    setHeight(height);
    for (const auto& [rating, view] : _achievements)
        view->place(Anchor::TOP_LEFT,
            {.left = Sizes::CENTER - RatingAchievementView::MARKER_SIZE / 2,
                .top = (_rank->upperBound - rating) / count * height - RatingAchievementView::HEIGHT / 2});
    if (_bossRange)
        _bossRange->setHeight(std::trunc(_rank->ratingRank->boss_rating_range() / count * height));
}

/// So tall that the two closest don't touch. Those of the same rating do in any case.
double LeagueView::heightForAchievements(double height) const {
    int closest = 0;
    for (size_t i = 1; i < _achievements.size(); ++i) {
        const int difference = _achievements[i].first - _achievements[i - 1].first;
        if (difference > 0 && (closest == 0 || difference < closest))
            closest = difference;
    }
    const double space = std::max(1.0, std::trunc(closest / double(ratingsCount()) * height));
    return closest == 0 || space >= ACHIEVEMENTS_SPACE ? height : height * ACHIEVEMENTS_SPACE / space;
}

double LeagueView::heightOf(double rating) const {
    const int last = std::max(1, _rank->upperBound - _rank->lowerBound());
    return height() * std::clamp((rating - _rank->lowerBound()) / double(last), 0.0, 1.0);
}

void LeagueView::showCurrentState(int userRating) {
    for (const auto& [rating, view] : _achievements)
        view->showCurrentState(userRating);
}

} // namespace game::screens
