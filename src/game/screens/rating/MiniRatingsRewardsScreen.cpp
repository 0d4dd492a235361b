#include "game/screens/rating/MiniRatingsRewardsScreen.h"

#include "game/data/RewardsUtils.h"
#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "game/screens/rating/MiniRatings.h"
#include "game/ui/rewards/RewardCardsProvider.h"

namespace game::screens {

using managers::RatingManager;
using managers::UserManager;
using ui::BitmapTextFormats;
using ui::HeaderCounterTypes;

namespace {

constexpr double PLATE_MARGIN = 14;

} // namespace

MiniRatingsRewardsScreen::MiniRatingsRewardsScreen() {
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
}

void MiniRatingsRewardsScreen::addContent(toolkit::VerticalGroup& column) {
    column.add<ui::GameTextField>(BitmapTextFormats::MEDIUM_60_GOLD, "mini_ratings_rewards.title");
    column.add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE, "mini_ratings_rewards.title_completed");
    _place = column.add<PlaceView>(MiniRatings::SCORE_ICON);
    _rewards = column.add<RewardsPlate>();
    _rewards->margin().setTo(0, 0, PLATE_MARGIN, PLATE_MARGIN);
    _rewards->title().setTextKey("mini_ratings_rewards.rewards_title");
}

void MiniRatingsRewardsScreen::initInstance() {
    MiniRatingsNotice::initInstance();
    setContentReady(false);
    RatingManager::getInstance().takeMiniRatingRewards(
        {this, &MiniRatingsRewardsScreen::showRewards}, {this, &MiniRatingsRewardsScreen::handleError});
}

void MiniRatingsRewardsScreen::showRewards(int position, int points, const RatingManager::Rewards& rewards) {
    _place->show({std::to_string(position), UserManager::getInstance().nick(), points, true});
    ui::RewardCardsProvider cards(rewards);
    const bool hasWon = cards.length() > 0;
    while (cards.length() > 0)
        if (const auto card = cards.createNextView())
            _rewards->addReward(card);
    _rewards->setVisible(hasWon);
    cup->setVisible(!hasWon);
    setContentReady(true);

    corelib::Properties properties{{"position", position}, {"points", points}};
    data::RewardsUtils::getResourcesData(rewards).addToLogProperties(properties, "received");
    managers::UserProperties::sendEvent("action", "mini rating rewards", properties);
}

void MiniRatingsRewardsScreen::handleError() {
    setContentReady(true);
    close();
}

} // namespace game::screens
