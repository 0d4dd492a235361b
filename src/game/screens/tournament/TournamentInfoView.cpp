#include "game/screens/tournament/TournamentInfoView.h"

#include "corelib/StringUtil.h"
#include "game/combat/model/PVPManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary_records.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using managers::TournamentManager;
using toolkit::Anchor;
using toolkit::TimeController;
using ui::BitmapTextFormats;

namespace {

constexpr double WIDTH = 560, HEIGHT = 780;
constexpr double RIM = 10;
constexpr double HEADING_HEIGHT = 150;
constexpr double TEXT_WIDTH = 500;

bool mayEnter() {
    return managers::AvatarsManager::getInstance().mayMeetOthers(managers::UserManager::getInstance().cultId());
}

} // namespace

void TournamentInfoView::createChildren() {
    SimpleGroup::createChildren();
    _picture = add<ui::RecordImage>();
    _picture->setSize(WIDTH - 2 * RIM, HEIGHT - 2 * RIM);
    _picture->center();
    const auto shade = add<toolkit::ScaleImage>(ui::textureOf("rating.shade"));
    shade->setSize(WIDTH - 2 * RIM, HEADING_HEIGHT);
    shade->place(Anchor::TOP, {.top = RIM});
    add<toolkit::ScaleImage>(ui::textureOf("tournament.frame"))->fill();

    const auto heading = add<toolkit::VerticalGroup>(5, toolkit::HorizontalAlign::CENTER);
    heading->place(Anchor::TOP, {.top = 35});
    _title = heading->add<ui::AutoFitTextField>(TEXT_WIDTH, BitmapTextFormats::MEDIUM_50_WHITE);
    _time = heading->add<ui::AutoFitTextField>(TEXT_WIDTH, BitmapTextFormats::MEDIUM_32_YELLOW);

    const auto way = add<toolkit::VerticalGroup>(15, toolkit::HorizontalAlign::CENTER);
    way->place(Anchor::BOTTOM, {.bottom = 35});
    _series = way->add<toolkit::HorizontalGroup>(12, toolkit::VerticalAlign::CENTER);
    _series->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_32_WHITE, "tournament.current_series");
    _series->add<ui::GameImage>("tournament.score");
    _wins = _series->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE);
    _playButton = way->add<ui::GreenPriceButton>();
    _playButton->addEventListener(ui::GreenPriceButton::TRIGGERED, {this, &TournamentInfoView::play});
}

void TournamentInfoView::initInstance() {
    SimpleGroup::initInstance();
    dic().addEventListener(dictionary::DictionariesManager::PROCESSED, {this, &TournamentInfoView::update});
    setSize(WIDTH, HEIGHT);
    auto& tournament = TournamentManager::getInstance();
    tournament.addEventListener(TournamentManager::INFO_CHANGED, {this, &TournamentInfoView::update});
    tournament.addEventListener(TournamentManager::USER_INFO_CHANGED, {this, &TournamentInfoView::update});
    TimeController::addSecondsHandler({this, &TournamentInfoView::updateTime});
    update();
}

void TournamentInfoView::update() {
    const auto& tournament = TournamentManager::getInstance();
    const auto record = tournament.getActiveOrPreviousTournament();
    _picture->setLink(record ? record->picture() : "");
    _title->setText(record ? record->title() : "");

    const bool isActive = tournament.isTournamentActive();
    const bool isParticipant = tournament.isParticipant();
    _series->setVisible(isActive && isParticipant);
    _wins->setText(std::to_string(tournament.winSeries()));
    _playButton->setVisible(isActive);
    const std::string fight = getText("tournament.play_button");
    _playButton->setText(mayEnter() ? fight : getText("tournament.train_button", fight));
    if (isParticipant || !mayEnter())
        _playButton->hidePrice();
    else
        _playButton->showResourcePrice(tournament.entryPrice());
    updateTime();
}

void TournamentInfoView::updateTime() {
    const auto& tournament = TournamentManager::getInstance();
    const bool isActive = tournament.isTournamentActive();
    const auto& countdown = isActive ? tournament.tournamentFinishCountdown() : tournament.nextTournamentCountdown();
    if (countdown)
        _time->setText(
            getText(isActive ? "tournament.time_left" : "tournament.time_to_next") + " " +
            corelib::StringUtil::secondsToTimeString(countdown->countdown(), getText("interval.declensions.day")));
    else if (!isActive)
        _time->setTextKey("tournament.no_next_tournament");
}

/// Who takes part already has paid.
void TournamentInfoView::play(platform::Event& event) {
    event.stopPropagation();
    if (!mayEnter()) { // There he is trained, or another avatar chosen.
        navigation::ScreenManager::getInstance().openScreenByName(ScreenNames::USER);
        return;
    }
    const auto& tournament = TournamentManager::getInstance();
    if (tournament.isParticipant() ||
        managers::UserManager::getInstance().checkResourcesAndShowWindow(tournament.entryPrice()))
        combat::PVPManager::getInstance().startTournamentCombat();
}

} // namespace game::screens
