#include "game/screens/tournament/TournamentRewardsPage.h"

#include "game/managers/TournamentManager.h"
#include "game/screens/tournament/TournamentInfoView.h"
#include "game/screens/tournament/TournamentPanel.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary_records.pb.h"

namespace game::screens {

using managers::TournamentManager;

namespace {

constexpr double MARGIN = 20;
constexpr double TROPHY_TOP = 70; // It fills the gap between short lists; long ones cover it.

} // namespace

void TournamentRewardsPage::createChildren() {
    HorizontalGroup::createChildren();
    const auto panel = add<TournamentPanel>();
    panel->add<ui::GameImage>("rewards.halo")->fill();
    panel->add<ui::GameImage>("index.tournament.button")->place(toolkit::Anchor::CENTER, {.top = TROPHY_TOP});
    const auto lists = panel->add<toolkit::VerticalGroup>(10, toolkit::HorizontalAlign::CENTER);
    lists->fill();
    lists->margin().setTo(MARGIN);
    _places = lists->add<PlaceRewardsList>();
    _places->fill();
    _series = lists->add<SeriesRewardsList>();
    _series->fillWidth();
    add<TournamentInfoView>();
}

void TournamentRewardsPage::initInstance() {
    HorizontalGroup::initInstance();
    fillHeight();
    auto& tournament = TournamentManager::getInstance();
    tournament.addEventListener(TournamentManager::INFO_CHANGED, {this, &TournamentRewardsPage::update});
    tournament.addEventListener(TournamentManager::USER_INFO_CHANGED, {this, &TournamentRewardsPage::updateSelection});
    update();
}

void TournamentRewardsPage::update() {
    const auto& tournament = TournamentManager::getInstance();
    const auto record = tournament.getActiveOrPreviousTournament();
    if (!record)
        return;
    _places->show(record->completition_rewards(), tournament.findPlayerPlace());
    _series->show(record->range_rewards(), tournament.winSeries());
}

void TournamentRewardsPage::updateSelection() {
    const auto& tournament = TournamentManager::getInstance();
    _places->setPlayerPlace(tournament.findPlayerPlace());
    _series->setWins(tournament.winSeries());
}

} // namespace game::screens
