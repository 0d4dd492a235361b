#include "game/screens/tournament/TournamentTopPage.h"

#include "game/managers/TournamentManager.h"
#include "game/managers/UserManager.h"
#include "game/screens/tournament/TournamentInfoView.h"
#include "game/screens/tournament/TournamentPanel.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using managers::TournamentManager;
using managers::UserManager;
using toolkit::TimeController;

namespace {

constexpr double MARGIN = 20;

} // namespace

void TournamentTopPage::createChildren() {
    HorizontalGroup::createChildren();
    const auto panel = add<TournamentPanel>();
    _places = panel->add<PlacesList>("tournament.score", "tournament.leaderboard.title");
    _places->fillHeight().center();
    _places->margin().setTo(0, 0, MARGIN, MARGIN);
    add<TournamentInfoView>();
}

void TournamentTopPage::initInstance() {
    HorizontalGroup::initInstance();
    fillHeight();
    auto& tournament = TournamentManager::getInstance();
    tournament.addEventListener(TournamentManager::INFO_CHANGED, {this, &TournamentTopPage::handleInfo});
    tournament.addEventListener(TournamentManager::USER_INFO_CHANGED, {this, &TournamentTopPage::updatePlaces});
    askAgain();
    updatePlaces();
}

void TournamentTopPage::askAgain() {
    TournamentManager::getInstance().updateTournamentInfo();
}

void TournamentTopPage::handleInfo() {
    updatePlaces();
    TimeController::replaceCountdown({this, &TournamentTopPage::askAgain}, UPDATE_INTERVAL);
}

/// Who is not among the best stands below them.
void TournamentTopPage::updatePlaces() {
    const auto& tournament = TournamentManager::getInstance();
    const auto& user = UserManager::getInstance();
    std::vector<PlaceView::Entry> entries;
    for (const auto& each : tournament.topUsers())
        entries.push_back(
            {std::to_string(entries.size() + 1), each.nick(), each.wins_counter(), each.user_id() == user.userId()});
    if (tournament.findPlayerPlace() < 0)
        entries.push_back({std::to_string(entries.size()) + "+", user.nick(), tournament.winsCounter(), true});
    _places->show(entries);
}

} // namespace game::screens
