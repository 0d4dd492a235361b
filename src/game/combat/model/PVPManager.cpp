#include "game/combat/model/PVPManager.h"

#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatManager.h"
#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/CombatUserData.h"
#include "game/managers/RatingManager.h"
#include "game/managers/TournamentManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/combat.pb.h"
#include "proto/tournaments.pb.h"
#include "services/analytics/Analytics.h"

namespace game::combat {

using corelib::CountdownData;
using managers::TournamentManager;
using navigation::ScreenManager;
using proto::combat::EventIds;
using services::Analytics;

namespace {

constexpr int MODULE = proto::combat::ModId::MODULE_ID;

/// Who takes no part yet pays the entry with this duel.
void reportAttempt() {
    const auto& tournament = TournamentManager::getInstance();
    corelib::Properties properties;
    tournament.entryPrice().addToLogProperties(properties, "price");
    properties.set("tournament_id", tournament.activeTournamentId());
    managers::UserProperties::sendEvent("tournament", "attempt started", properties);
}

bool isAt(CombatState::Id state) {
    return Combat::getState().currentStateId() == state;
}

/// An answer speaks of its own search: the player may have given it up, and begun another one.
void end(const std::shared_ptr<Combat>& search) {
    if (search->isCurrent())
        Combat::destroyCurrent();
}

void resume(const std::shared_ptr<Combat>& search) {
    if (search->isCurrent())
        CombatManager::getInstance().resumeUnknownCombat();
}

/// The opponent may have been found before the answer came.
void showMatching(const std::shared_ptr<Combat>& search, int seconds) {
    if (search->isCurrent() && !search->isGivenUp() && isAt(CombatState::REQUEST))
        search->moveToMatchingState(CountdownData(seconds));
}

} // namespace

PVPManager& PVPManager::getInstance() {
    static const auto instance = platform::create<PVPManager>();
    return *instance;
}

void PVPManager::handleInit() {
    listenToServer(MODULE, {this, &PVPManager::handleServerEvent});
    completeInit();
}

void PVPManager::start(void (PVPManager::*request)()) {
    // Where he stands before the duel: the ladder goes on from there.
    managers::RatingManager::getInstance().getOwnerRating();
    _isInTournament = request == &PVPManager::requestPutTournamentRequest;
    const auto search = Combat::beginRequest();
    const auto params = std::make_shared<PvpMatcherScreenParams>();
    // It comes again whenever the screen comes back into sight; one search is one request.
    const auto isAsked = std::make_shared<bool>(false);
    params->openCallback = whileAlive([this, request, isAsked] {
        if (!std::exchange(*isAsked, true))
            (this->*request)();
    });
    const auto handleClosed = [search, isAsked] {
        if (!*isAsked && isAt(CombatState::REQUEST))
            end(search); // He has turned back before the screen came.
    };
    params->closeCallback = {this, handleClosed};
    if (!ScreenManager::getInstance().openScreenByName(ScreenNames::PVP_MATCHER, params))
        Combat::destroyCurrent();
}

/// Null when it is under way already.
std::shared_ptr<Combat> PVPManager::beginSearch(bool isInTournament) {
    if (Combat::getState().currentStateId() > CombatState::REQUEST)
        return nullptr;
    _isInTournament = isInTournament;
    const auto search = Combat::getCurrent();
    search->moveToRequestState();
    return search;
}

void PVPManager::requestPutPvpRequest() {
    using Response = proto::combat::putPvpRequest::Response;
    using Errors = proto::combat::putPvpRequest::Errors;
    const auto search = beginSearch(false);
    if (!search)
        return;
    const auto handleAnswer = [search](const Response& answer) {
        showMatching(search, answer.backtimer());
        Analytics::event("combat", "pvp requested");
    };
    const auto handleRefused = [search](int errorCode) {
        errorCode == Errors::ALREADY_IN_COMBAT ? resume(search) : end(search);
    };
    ServerRequester::ask<proto::combat::putPvpRequest>(
        {this, handleAnswer}, {this, handleRefused}, {.expected = {Errors::ALREADY_IN_COMBAT}});
}

void PVPManager::requestPutTournamentRequest() {
    const auto search = beginSearch(true);
    if (!search)
        return;
    const auto handleAnswer = [search](int seconds) {
        showMatching(search, seconds);
        Analytics::event("combat", "tournament requested");
        if (!TournamentManager::getInstance().isParticipant())
            reportAttempt();
    };
    const auto handleRefused = [search](int errorCode) {
        if (!search->isCurrent())
            return;
        end(search);
        // He has lost sight of the duel that he is in. After any other refusal he may be searching anew by the answer.
        if (errorCode == proto::tournaments::putTournamentRequest::Errors::ALREADY_IN_TOURNAMENT)
            CombatManager::getInstance().resumeUnknownCombat();
    };
    TournamentManager::getInstance().startCombat({this, handleAnswer}, {this, handleRefused});
}

void PVPManager::requestDiscardPvpRequest() {
    const auto search = Combat::getCurrent();
    search->giveUp();
    ServerRequester::ask<proto::combat::discardPvpRequest>({this, [search] { end(search); }},
        // He may be in a duel by now.
        {this, [search] { resume(search); }},
        {.expected = {proto::combat::discardPvpRequest::Errors::REQUEST_NOT_FOUND}});
}

void PVPManager::requestDiscardPvpOpponent() {
    ServerRequester::ask<proto::combat::discardPvpOpponent>({}, {this, &PVPManager::handleSearchEnded}, {},
        {.expected = {proto::combat::discardPvpOpponent::Errors::REQUEST_NOT_FOUND}});
}

/// It may be told late, when the player has long been doing something else, or waits for the answer to his next wish.
void PVPManager::handleSearchEnded() {
    if (Combat::hasCurrent() && !isAt(CombatState::REQUEST))
        Combat::getCurrent()->moveToIdleState();
}

void PVPManager::handleServerEvent(int eventId, google::protobuf::Message* message) {
    if (eventId == EventIds::PVP_OPPONENT_FOUND && message) {
        const auto& event = static_cast<const proto::combat::PvpOpponentFoundEvent&>(*message);
        Combat::getCurrent()->moveToPreparingState(
            CountdownData(event.preparation_backtimer()), CombatUserData(event.opponent_info()));
    } else if (eventId == EventIds::PVP_REQUEST_DISCARDED) {
        handleSearchEnded();
    } else if (eventId == EventIds::PVP_REQUEST_TIMEDOUT) {
        handleSearchEnded();
        Analytics::event("combat", "request timed out");
    }
}

} // namespace game::combat
