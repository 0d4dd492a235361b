#include "game/screens/tournament/TournamentRewardsPage.h"

#include "game/managers/TournamentManager.h"
#include "game/screens/tournament/TournamentInfoView.h"
#include "proto/dictionary_records.pb.h"

namespace game::screens {

using managers::TournamentManager;

namespace {

constexpr double LISTS_WIDTH = 800;

} // namespace

void TournamentRewardsPage::createChildren() {
    HorizontalGroup::createChildren();
    const auto lists = add<toolkit::VerticalGroup>(10, toolkit::HorizontalAlign::CENTER);
    lists->setWidth(LISTS_WIDTH);
    lists->fillHeight();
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
