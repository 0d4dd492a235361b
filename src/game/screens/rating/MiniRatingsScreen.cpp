#include "game/screens/rating/MiniRatingsScreen.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/RatingManager.h"
#include "game/screens/rating/MiniRatings.h"
#include "game/ui/GameImage.h"
#include "game/ui/background/Plate.h"
#include "game/ui/header/Header.h"
#include "proto/dictionary_records.pb.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using managers::RatingManager;
using navigation::PopupWindowTypes;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using toolkit::TimeController;
using ui::BitmapTextFormats;
using ui::HeaderCounterTypes;

namespace {

constexpr double INFO_WIDTH = 1080, INFO_HEIGHT = 230, INFO_BOTTOM = 60;
constexpr double INFO_TEXT_WIDTH = 1000;
constexpr double PEDESTAL_BOTTOM = 235, CUP_BOTTOM = 350, LIGHT_BOTTOM = 590; // Of the screen.
constexpr double LIGHT = 0.55;
constexpr double COLUMNS_GAP = 60;
constexpr double CUP_SIZE = 180; // For those who run.
constexpr double RULE_HEIGHT = 120;
constexpr double MARGIN = 20;

} // namespace

MiniRatingsScreen::MiniRatingsScreen() {
    setBackground("leagues.bg_image");
    header.titleKey = "screen.mini_ratings.title";
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    setPlaylist("user");
    admit({PopupWindowTypes::TYPE_MINI_RATINGS_REWARDS}); // The race may end while he looks.
}

void MiniRatingsScreen::createChildren() {
    BaseScreen::createChildren();
    _shade = add<toolkit::SimpleGroup>();
    _shade->fill();
    ui::addShade(*_shade);
    addInfo();
    addRace();
}

/// The cup stands there for whoever comes first.
void MiniRatingsScreen::addInfo() {
    _info = add<toolkit::SimpleGroup>();
    _info->fill();
    ui::addLight(*_info, LIGHT).place(Anchor::BOTTOM, {.bottom = LIGHT_BOTTOM});
    _info->add<ui::GameImage>("open_chest.pedestal")->place(Anchor::BOTTOM, {.bottom = PEDESTAL_BOTTOM});
    _info->add<ui::GameImage>("mini_ratings.cup")->place(Anchor::BOTTOM, {.bottom = CUP_BOTTOM});

    const auto panel = _info->add<toolkit::SimpleGroup>();
    panel->setSize(INFO_WIDTH, INFO_HEIGHT);
    panel->place(Anchor::BOTTOM, {.bottom = INFO_BOTTOM});
    panel->add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill();
    _infoText = panel->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_46_WHITE.centred());
    _infoText->setWidth(INFO_TEXT_WIDTH);
    _infoText->center();
}

void MiniRatingsScreen::addRace() {
    _race = add<toolkit::VerticalGroup>(10, HorizontalAlign::CENTER);
    _race->fill();
    _race->margin().setTo(MARGIN, MARGIN, ui::Header::HEIGHT + 10, 10);
    const auto columns = _race->add<toolkit::HorizontalGroup>(COLUMNS_GAP);
    columns->fillHeight();
    _places = columns->add<PlacesList>(MiniRatings::SCORE_ICON);
    _places->fillHeight();
    const auto side = columns->add<toolkit::VerticalGroup>(10, HorizontalAlign::CENTER);
    side->fillHeight();
    _rewards = side->add<PlaceRewardsList>();
    _rewards->fillHeight();
    MiniRatings::addCup(*side, CUP_SIZE);
    _time = side->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE);
    _race->add<ui::BottomTextPanel>("mini_ratings.description")->setHeight(RULE_HEIGHT);
}

void MiniRatingsScreen::initInstance() {
    BaseScreen::initInstance();
    RatingManager::getInstance().addEventListener(
        RatingManager::MINI_RATINGS_UPDATED, {this, &MiniRatingsScreen::handleMiniRatings});
    TimeController::addSecondsHandler({this, &MiniRatingsScreen::updateTime});
    showRace();
}

void MiniRatingsScreen::destroy() {
    _race->dispose(); // Only one of them is our child.
    _info->dispose();
    BaseScreen::destroy();
}

void MiniRatingsScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    setContentReady(false);
    _isLookedAt = true;
    askAgain();
}

void MiniRatingsScreen::hide(platform::Callback<void()> callback) {
    _isLookedAt = false;
    TimeController::unregisterCountdownCompleteHandler({this, &MiniRatingsScreen::askAgain});
    BaseScreen::hide(std::move(callback));
}

void MiniRatingsScreen::askAgain() {
    RatingManager::getInstance().updateMiniRatings();
}

/// Others run too: as long as one looks, it is asked again.
void MiniRatingsScreen::handleMiniRatings() {
    showRace();
    setContentReady(true);
    const bool isRaceWatched = _isLookedAt && MiniRatings::isRunningWithPlayer();
    TimeController::replaceCountdown({this, &MiniRatingsScreen::askAgain}, isRaceWatched ? UPDATE_INTERVAL : 0);
}

void MiniRatingsScreen::showRace() {
    const bool isRunning = MiniRatings::isRunningWithPlayer();
    _shade->setVisible(isRunning);
    const std::shared_ptr<toolkit::Group> race = _race, info = _info;
    (isRunning ? info : race)->removeFromParent(); // Hidden, its light would move all the same.
    addChild(isRunning ? race : info);
    updateTime();
    if (!isRunning)
        return;
    const auto& ratings = RatingManager::getInstance();
    const auto& standing = *ratings.miniRatingInfo();
    std::vector<PlaceView::Entry> entries;
    for (const auto& user : standing.top_users())
        entries.push_back(MiniRatings::entryOf(user, int(entries.size()) + 1));
    _places->show(entries);
    if (const auto tier = dic().getMiniRatingById(standing.tier_id()))
        _rewards->show(tier->completition_rewards(), ratings.findPlayerMiniRatingPlace());
}

void MiniRatingsScreen::updateTime() {
    const auto* info = RatingManager::getInstance().miniRatingInfo();
    if (MiniRatings::isRunningWithPlayer())
        _time->setText(getText("mini_ratings.timer") + " " + MiniRatings::timeLeft());
    else if (info && info->is_active())
        _infoText->setTextKey("mini_ratings.not_participate");
    else
        _infoText->setText(getText("mini_ratings.not_active") + "\n" + MiniRatings::timeLeft());
}

} // namespace game::screens
