#include "game/managers/TournamentManager.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::managers {

namespace tournaments = proto::tournaments;

TournamentManager& TournamentManager::getInstance() {
    static const auto instance = platform::create<TournamentManager>();
    return *instance;
}

int TournamentManager::lastTournamentId() const {
    return dic().getParameterInt("tournaments.last_tournament_id");
}

TournamentManager::Record TournamentManager::getActiveTournament() const {
    return dic().getTournament(activeTournamentId());
}

TournamentManager::Record TournamentManager::getActiveOrPreviousTournament() const {
    return isTournamentActive() ? getActiveTournament() : dic().getTournament(lastTournamentId());
}

int TournamentManager::findPlayerPlace() const {
    const auto own =
        std::ranges::find(topUsers(), UserManager::getInstance().userId(), &tournaments::UserInfo::user_id);
    return own == topUsers().end() ? -1 : int(own - topUsers().begin()) + 1;
}

void TournamentManager::updateInfoFull() {
    updateTournamentInfo();
    updateUserTournamentInfo();
}

void TournamentManager::updateTournamentInfo() {
    ServerRequester::ask<tournaments::getTournamentInfo>({this, &TournamentManager::handleInfo});
}

void TournamentManager::handleInfo(const tournaments::getTournamentInfo::Response& answer) {
    _info = answer.tournament_info();
    _finish = countDown(_info.has_tournament_backtimer(), _info.tournament_backtimer());
    _next = countDown(_info.has_next_tournament_backtimer(), _info.next_tournament_backtimer());
    raise(INFO_CHANGED);
}

/// At its end everything is asked again; of both countdowns the earlier one counts.
TournamentManager::Countdown TournamentManager::countDown(bool isRunning, int seconds) {
    if (!isRunning)
        return std::nullopt;
    const corelib::CountdownData countdown(seconds);
    toolkit::TimeController::registerQuestion({this, &TournamentManager::updateInfoFull}, countdown);
    return countdown;
}

void TournamentManager::updateUserTournamentInfo() {
    ServerRequester::ask<tournaments::getUserTournamentInfo>(
        whileAlive([this](const tournaments::getUserTournamentInfo::Response& answer) {
            _userInfo = answer.user_tournament_info();
            raise(USER_INFO_CHANGED);
        }));
}

void TournamentManager::startCombat(platform::Callback<void(int)> succeeded, ServerRequester::Refused refused) {
    using Response = tournaments::putTournamentRequest::Response;
    ServerRequester::ask<tournaments::putTournamentRequest>(
        {this, [succeeded = std::move(succeeded)](const Response& answer) { succeeded(answer.backtimer()); }},
        std::move(refused));
}

} // namespace game::managers
