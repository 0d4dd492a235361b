#include "game/screens/combat/CombatResultsScreen.h"

#include "display/FrameClock.h"
#include "game/audio/MusicManager.h"
#include "game/audio/SoundsManager.h"
#include "game/combat/model/PVPManager.h"
#include "game/data/RewardsUtils.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/RatingManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/background/Plate.h"
#include "game/ui/rewards/ChestCardsAndInfoProvider.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <algorithm>

namespace game::screens {

using data::RewardsUtils;
using managers::RatingManager;
using navigation::ScreenManager;
using toolkit::Anchor;
using ui::BitmapTextFormats;
using ui::Card3D;
using ui::GameTextField;

namespace {

constexpr double LIGHT = 0.35;
constexpr double CARDS_GAP = 15;
constexpr double CARDS_ANIMATION_DELAY_STEP = 0.1;
constexpr double MOST_ROW_WIDTH = 1640; // More cards than fit are shown smaller.

/// As large as a card, for what the player did not get.
class EmptyTextCard : public toolkit::SimpleGroup {
protected:
    /// The key is also that of what lies faintly behind the text.
    explicit EmptyTextCard(std::string textKey) : _textKey(std::move(textKey)) {}
    void createChildren() override {
        SimpleGroup::createChildren();
        ui::addPlate(*this);
        const auto missed = add<ui::GameImage>(_textKey);
        missed->setAlpha(MISSED_ALPHA);
        missed->setScale(MISSED_SCALE);
        missed->center();
        const auto text = add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER, _textKey);
        text->setWidth(TEXT_WIDTH);
        text->center();
    }
    void initInstance() override {
        SimpleGroup::initInstance();
        setSize(Card3D::CARD_WIDTH, Card3D::CARD_HEIGHT);
    }

private:
    static constexpr double TEXT_WIDTH = 260;
    static constexpr double MISSED_ALPHA = 0.4, MISSED_SCALE = 1.9; // So faint that a small picture is enough.

    std::string _textKey;
};

} // namespace

BaseResultsScreen::BaseResultsScreen() {
    header.needBackButton = false;
    header.needHeaderBg = false;
    setBackground("leagues.bg_image");
}

void BaseResultsScreen::createChildren() {
    BaseScreen::createChildren();
    _light = add<toolkit::SimpleGroup>();
    _light->place(Anchor::TOP, {.top = 200});
    _title = add<ui::GameImage>();
    _title->place(Anchor::TOP, {.top = 120});

    const auto rewards = add<toolkit::VerticalGroup>(40, toolkit::HorizontalAlign::CENTER);
    rewards->place(Anchor::CENTER, {.top = 160});
    rewards->add<GameTextField>(BitmapTextFormats::MEDIUM_40_GRADIENT, "combat_results.rewards_title");
    _rewardsRow = rewards->add<toolkit::HorizontalGroup>(CARDS_GAP, toolkit::VerticalAlign::CENTER);
    _rewards = rewards;

    _bottomText = add<GameTextField>(BitmapTextFormats::MEDIUM_36_GRADIENT, "combat_results.touch_to_continue");
    _bottomText->place(Anchor::BOTTOM, {.bottom = 60});

    const auto anywhere = add<toolkit::ButtonComponent>();
    anywhere->fill();
    anywhere->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &BaseResultsScreen::goOn});
}

void BaseResultsScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    if (const auto* results = dynamic_cast<const Params*>(params.get()))
        _gameOver = results->gameOverData;
    _light->removeAllChildren(true);
    if (_gameOver.won())
        ui::addLight(*_light, LIGHT);
    _title->setTextureKey(_gameOver.won() ? "pve_results.win" : "pve_results.lose");
    showRewards();
}

void BaseResultsScreen::showRewards() {
    _rewardsRow->removeAllChildren(true);
    _cards.clear();
    addPlaceholders(*_rewardsRow);
    ui::ChestCardsAndInfoProvider rewards(_gameOver.rewards());
    for (; rewards.currentItem(); rewards.goToNextCard()) {
        _cards.push_back(rewards.currentItem()->cardView);
        _rewardsRow->addChild(_cards.back());
    }
    const int count = _rewardsRow->childCount();
    _rewards->setVisible(count > 0);
    _rewardsRow->setScale(std::min(1.0, MOST_ROW_WIDTH / (count * (Card3D::CARD_WIDTH + CARDS_GAP))));
}

void BaseResultsScreen::completeShow() {
    BaseScreen::completeShow();
    for (size_t i = 0; i < _cards.size(); ++i)
        display::FrameClock::game().delayCall(
            {_cards[i].get(), [card = _cards[i].get()] { card->playRotateAnimation(); }},
            CARDS_ANIMATION_DELAY_STEP * double(i));
}

void BaseResultsScreen::show(platform::Callback<void()> callback) {
    BaseScreen::show(std::move(callback));
    audio::MusicManager::getInstance().stopMusic();
    audio::SoundsManager::getInstance().playSoundEffect(_gameOver.won() ? "victory" : "lose");
}

namespace {

void closeResults() {
    ScreenManager::getInstance().closeScreenByName(ScreenNames::COMBAT_RESULTS);
}

/// What follows closes the results as soon as it covers them.
void showRace(bool isRaceNext) {
    const auto params = std::make_shared<navigation::BaseScreenParams>();
    params->openCallback = closeResults;
    if (!isRaceNext || !ScreenManager::getInstance().openScreenByName(ScreenNames::MINI_RATINGS_PROGRESS, params))
        closeResults();
}

} // namespace

void CombatResultsScreen::initInstance() {
    BaseResultsScreen::initInstance();
    const auto& ratings = RatingManager::getInstance();
    const auto* race = ratings.miniRatingInfo();
    // A tournament's duel doesn't count in the race: who takes no part in it has no place there.
    const bool hasPlace =
        !combat::PVPManager::getInstance().isInTournament() || ratings.findPlayerMiniRatingPlace() > 0;
    _isRaceNext = std::make_shared<bool>(
        race && race->is_active() && hasPlace &&
        !managers::ContentLockManager::getInstance().isLocked(managers::ContentLockConsts::MINI_RATING));
    RatingManager::getInstance().addEventListener(
        RatingManager::MINI_RATINGS_UPDATED, {this, &CombatResultsScreen::handleMiniRatings});
}

/// Who has won looks for coins and a chest.
void CombatResultsScreen::addPlaceholders(toolkit::Group& row) {
    if (!gameOver().won())
        return;
    if (RewardsUtils::getResourcesData(gameOver().rewards()).isZero())
        row.add<EmptyTextCard>("combat_results.no_coins");
    if (RewardsUtils::getItems(gameOver().rewards()).empty())
        row.add<EmptyTextCard>("combat_results.no_chests");
}

void CombatResultsScreen::handleMiniRatings() {
    *_isRaceNext = *_isRaceNext && RatingManager::getInstance().miniRatingInfo()->is_active();
}

void CombatResultsScreen::goOn() {
    const auto& ratings = RatingManager::getInstance();
    const int delta =
        RewardsUtils::getSumOfFirstParamForReward(gameOver().rewards(), proto::common::reward::Id::GIVE_RATING_POINTS);
    const auto params = std::make_shared<navigation::RatingScreenParams>(delta, ratings.lastUserTopPlace());
    params->openCallback = closeResults;
    params->closeCallback = [isRaceNext = _isRaceNext] { showRace(*isRaceNext); };
    const bool isRatingNext = delta != 0 || ratings.userTopPlace() != 0;
    if (!isRatingNext || !ScreenManager::getInstance().openScreenByName(ScreenNames::RATING, params))
        showRace(*_isRaceNext);
}

} // namespace game::screens
