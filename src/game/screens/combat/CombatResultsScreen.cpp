#include "game/screens/combat/CombatResultsScreen.h"

#include "game/audio/MusicManager.h"
#include "game/audio/SoundsManager.h"
#include "game/core/ScreenNames.h"
#include "game/data/RewardsUtils.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/ScreenManager.h"
#include "game/managers/ScreenParams.h"
#include "game/ui/resources/ResourcesView.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using data::RewardsUtils;
using managers::RatingManager;
using managers::ScreenManager;
using toolkit::Anchor;
using ui::BitmapTextFormats;
using ui::GameTextField;

BaseResultsScreen::BaseResultsScreen() {
    header.needBackButton = false;
    header.needHeaderBg = false;
    setBackground("leagues.bg_image");
}

void BaseResultsScreen::createChildren() {
    BaseScreen::createChildren();
    _title = add<ui::GameImage>();
    _title->place(Anchor::TOP, {.top = 120});

    const auto rewards = add<toolkit::VerticalGroup>(40, toolkit::HorizontalAlign::CENTER);
    rewards->place(Anchor::CENTER, {.top = 160});
    rewards->add<GameTextField>(BitmapTextFormats::MEDIUM_40_GRADIENT, "combat_results.rewards_title");
    _rewardsRow = rewards->add<toolkit::HorizontalGroup>(15, toolkit::VerticalAlign::CENTER);
    _rewards = rewards;

    _bottomText = add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "combat_results.touch_to_continue");
    _bottomText->place(Anchor::BOTTOM, {.bottom = 60});

    const auto anywhere = add<toolkit::ButtonComponent>();
    anywhere->fill();
    anywhere->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &BaseResultsScreen::goOn});
}

void BaseResultsScreen::applyParams(std::shared_ptr<managers::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    if (const auto* results = dynamic_cast<const Params*>(params.get()))
        _gameOver = results->gameOverData;
    _title->setTextureKey(_gameOver.won() ? "pve_results.win" : "pve_results.lose");
    showRewards();
}

void BaseResultsScreen::showRewards() {
    _rewardsRow->removeAllChildren(true);
    const auto resources = RewardsUtils::getResourcesData(_gameOver.rewards());
    if (!resources.isZero())
        _rewardsRow->add<ui::ResourcesView>(BitmapTextFormats::MEDIUM_50_WHITE)->setResources(resources);
    _rewards->setVisible(!_rewardsRow->children().empty());
}

void BaseResultsScreen::show(platform::Callback<void()> callback) {
    BaseScreen::show(std::move(callback));
    audio::MusicManager::getInstance().stopMusic();
    audio::SoundsManager::getInstance().playSoundEffect(_gameOver.won() ? "victory" : "lose");
}

namespace {

void close() {
    ScreenManager::getInstance().closeScreenByName(ScreenNames::COMBAT_RESULTS);
}

/// What follows closes the results as soon as it covers them.
void showRace(bool isRaceNext) {
    const auto params = std::make_shared<managers::BaseScreenParams>();
    params->openCallback = close;
    if (!isRaceNext || !ScreenManager::getInstance().openScreenByName(ScreenNames::MINI_RATINGS_PROGRESS, params))
        close();
}

} // namespace

void CombatResultsScreen::initInstance() {
    BaseResultsScreen::initInstance();
    const auto* race = RatingManager::getInstance().miniRatingInfo();
    _isRaceNext = std::make_shared<bool>(
        race && race->is_active() &&
        !managers::ContentLockManager::getInstance().isLocked(managers::ContentLockConsts::MINI_RATING));
    RatingManager::getInstance().addEventListener(RatingManager::MINI_RATINGS_UPDATED,
                                                  {this, &CombatResultsScreen::handleMiniRatings});
}

void CombatResultsScreen::handleMiniRatings() {
    *_isRaceNext = *_isRaceNext && RatingManager::getInstance().miniRatingInfo()->is_active();
}

void CombatResultsScreen::goOn() {
    const auto& ratings = RatingManager::getInstance();
    const int delta =
        RewardsUtils::getSumOfFirstParamForReward(gameOver().rewards(), proto::common::reward::Id::GIVE_RATING_POINTS);
    const auto params = std::make_shared<managers::RatingScreenParams>(delta, ratings.lastUserTopPlace());
    params->openCallback = close;
    params->closeCallback = [isRaceNext = _isRaceNext] { showRace(*isRaceNext); };
    const bool isRatingNext = delta != 0 || ratings.userTopPlace() != 0;
    if (!isRatingNext || !ScreenManager::getInstance().openScreenByName(ScreenNames::RATING, params))
        showRace(*_isRaceNext);
}

} // namespace game::screens
