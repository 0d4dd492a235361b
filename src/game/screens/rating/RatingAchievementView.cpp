#include "game/screens/rating/RatingAchievementView.h"

#include "game/managers/RatingManager.h"
#include "game/screens/rating/LadderLayers.h"
#include "game/ui/rewards/RewardItemViewsProvider.h"
#include "game/ui/windows/TextPopup.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/ScaleImage.h"

#include <algorithm>

namespace game::screens {

using managers::RatingManager;
using toolkit::Anchor;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;
using Layers = LadderLayers;

namespace {

constexpr double GAP = 15;
constexpr double NUMBER_WIDTH = 85;
constexpr double PLATE_MARGIN = 25;
constexpr double WIDTH_WHEN_NOT_UNLOCKED = 290; // Of what is on the plate.
constexpr double WIDTH_WHEN_REWARDS_TAKEN = 370;
constexpr double WIDTH_WHEN_CAN_TAKE_REWARDS = 600;
constexpr uint32_t COLOR_ACHIEVED = 0xFFFFFF;
constexpr uint32_t COLOR_NOT_ACHIEVED = 0x7AD0F6;

} // namespace

RatingAchievementView::RatingAchievementView(Achievement achievement)
    : HorizontalGroup(GAP, VerticalAlign::CENTER), _achievement(std::move(achievement)) {}

void RatingAchievementView::createChildren() {
    HorizontalGroup::createChildren();
    const auto mark = add<toolkit::SimpleGroup>();
    mark->setSize(MARKER_SIZE, HEIGHT);
    _marker = mark->add<ui::GameImage>("leagues.user_marker");
    _marker->center().onLayer(Layers::MARKS);

    const auto number = add<toolkit::SimpleGroup>(); // As wide for all, so that the plates stand in one line.
    number->setWidth(NUMBER_WIDTH);
    const auto rating = number->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
    rating->setText(std::to_string(_achievement->rating()));
    rating->onLayer(Layers::NUMBERS);

    _plate = add<toolkit::SimpleGroup>();
    _plate->add<toolkit::ScaleImage>(ui::textureOf("rating.achievement_bg"))->fill().onLayer(Layers::PLATES);
    _rewards = _plate->add<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
    _rewards->place(Anchor::LEFT, {.left = PLATE_MARGIN, .right = PLATE_MARGIN});
    addRewards();
}

void RatingAchievementView::initInstance() {
    HorizontalGroup::initInstance();
    _plate->setHeight(HEIGHT);
}

void RatingAchievementView::addRewards() {
    ui::RewardItemViewsProvider views(_achievement->rewards());
    while (views.length() > 0) {
        const std::string name = views.getNextRewardName();
        _takenText = views.getNextRewardTakenText();
        const auto view = views.createNextView();
        view->onLayer(Layers::REWARDS);
        _rewards->addChild(view);
        const auto text = _rewards->add<ui::AutoFitTextField>(200, BitmapTextFormats::MEDIUM_28_WHITE);
        text->setText(name);
        text->onLayer(Layers::NAMES);
    }
}

void RatingAchievementView::showCurrentState(int userRating) {
    _marker->setColor(userRating >= _achievement->rating() ? COLOR_ACHIEVED : COLOR_NOT_ACHIEVED);
    const auto* unlocked = RatingManager::getInstance().getUnlockedRatingAchievement(_achievement->achievement_id());
    if (!unlocked)
        settleWidth(WIDTH_WHEN_NOT_UNLOCKED);
    else if (unlocked->rewards_taken())
        showTaken();
    else
        showButton();
}

void RatingAchievementView::showButton() {
    _button = _plate->add<ui::SmallGreenTextButton>();
    _button->setTextKey("medals.take_rewards");
    _button->place(Anchor::RIGHT, {.right = PLATE_MARGIN}).onLayer(Layers::BUTTONS);
    _button->addEventListener(ui::SmallGreenTextButton::TRIGGERED, {this, &RatingAchievementView::takeRewards});
    settleWidth(WIDTH_WHEN_CAN_TAKE_REWARDS, _button->width());
}

void RatingAchievementView::showTaken() {
    const auto icon = _plate->add<ui::GameImage>("rating.achievement_rewards_taken");
    icon->place(Anchor::RIGHT, {.right = PLATE_MARGIN}).onLayer(Layers::MARKS);
    settleWidth(WIDTH_WHEN_REWARDS_TAKEN, icon->width());
}

void RatingAchievementView::settleWidth(double usualWidth, double endWidth) {
    _rewards->updateSize();
    _plate->setWidth(std::max(usualWidth, _rewards->width() + GAP + endWidth) + 2 * PLATE_MARGIN);
}

void RatingAchievementView::takeRewards(platform::Event& event) {
    event.stopPropagation();
    _button->setEnabled(false);
    const auto removeButton = [this] { std::exchange(_button, nullptr)->removeFromParent(true); };
    RatingManager::getInstance().takeRatingAchievementRewards(_achievement->achievement_id(),
        whileAlive([this, removeButton] {
            removeButton();
            handleTaken();
        }),
        {this, removeButton});
}

void RatingAchievementView::handleTaken() {
    showTaken();
    if (!_takenText.empty())
        platform::create<ui::TextPopup>(_takenText)->open();
}

} // namespace game::screens
