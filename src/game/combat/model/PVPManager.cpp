#include "game/combat/model/PVPManager.h"

#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatManager.h"
#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/CombatUserData.h"
#include "game/core/Core.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/managers/RatingManager.h"
#include "game/managers/TournamentManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/combat.pb.h"
#include "services/analytics/Analytics.h"

namespace game::combat {

using core::Core;
using core::GameErrorsProcessor;
using corelib::CountdownData;
using managers::TournamentManager;
using navigation::ScreenManager;
using proto::combat::EventIds;
using services::Analytics;
using Answer = proto::common::DefaultResponse;

namespace {

constexpr int MODULE = proto::combat::ModId::MODULE_ID;

/// The one that pays the entry.
void reportAttempt() {
    const auto& tournament = TournamentManager::getInstance();
    auto properties = managers::UserManager::getInstance().getFullUserPropertiesForLogging();
    tournament.entryPrice().addToLogProperties(properties, "price");
    properties.set("tournament_id", tournament.activeTournamentId());
    Analytics::event("tournament", "attempt started", properties);
}

// Each search, and each end of one, has a number: an answer to an earlier one says nothing of the present.
int latest = 0;

bool isAt(CombatState::Id state) {
    return Combat::getState().currentStateId() == state;
}

} // namespace

PVPManager& PVPManager::getInstance() {
    static const auto instance = platform::create<PVPManager>();
    return *instance;
}

void PVPManager::handleInit() {
    Core::connection().addModuleAllEventsHandler(MODULE, {this, &PVPManager::handleServerEvent});
    completeInit();
}

void PVPManager::handleDeinit() {
    Core::connection().removeModuleAllEventHandler(MODULE, {this, &PVPManager::handleServerEvent});
}

void PVPManager::start(void (PVPManager::*request)()) {
    // Where he stands before the duel: the ladder goes on from there.
    managers::RatingManager::getInstance().getOwnerRating();
    _isInTournament = request == &PVPManager::requestPutTournamentRequest;
    ++latest;
    Combat::getCurrent()->moveToRequestState();
    const auto params = std::make_shared<PvpMatcherScreenParams>();
    // It comes again whenever the screen comes back into sight; one search is one request.
    params->openCallback = whileAlive([this, request, isAsked = false]() mutable {
        if (!std::exchange(isAsked, true))
            (this->*request)();
    });
    if (!ScreenManager::getInstance().openScreenByName(ScreenNames::PVP_MATCHER, params))
        Combat::destroyCurrent();
}

void PVPManager::requestPutPvpRequest() {
    using Response = proto::combat::putPvpRequest::Response;
    using Errors = proto::combat::putPvpRequest::Errors;
    if (Combat::getState().currentStateId() > CombatState::REQUEST)
        return;
    _isInTournament = false;
    Combat::getCurrent()->moveToRequestState();
    const int number = ++latest;
    const auto handleAnswer = [this, number](const Response& answer) {
        if (number != latest)
            return;
        handleMatching(answer.backtimer());
        Analytics::event("combat", "pvp requested");
    };
    const auto handleRefused = [number](int errorCode) {
        if (errorCode == Errors::ALREADY_IN_COMBAT)
            CombatManager::getInstance().resumeUnknownCombat();
        else if (number == latest)
            Combat::destroyCurrent();
    };
    ServerRequester::ask<proto::combat::putPvpRequest>(
        {this, handleAnswer}, {this, handleRefused}, {.expected = {Errors::ALREADY_IN_COMBAT}});
}

void PVPManager::requestPutTournamentRequest() {
    if (Combat::getState().currentStateId() > CombatState::REQUEST)
        return;
    _isInTournament = true;
    Combat::getCurrent()->moveToRequestState();
    const auto handleAnswer = [this](int seconds) {
        handleMatching(seconds);
        Analytics::event("combat", "tournament requested");
        if (!TournamentManager::getInstance().isParticipant())
            reportAttempt();
    };
    TournamentManager::getInstance().startCombat({this, handleAnswer}, {this, [] { Combat::destroyCurrent(); }});
}

/// The opponent may have been found before the answer came.
void PVPManager::handleMatching(int seconds) {
    if (isAt(CombatState::REQUEST))
        Combat::getCurrent()->moveToMatchingState(CountdownData(seconds));
}

void PVPManager::requestDiscardPvpRequest() {
    const int number = ++latest;
    const auto handleAnswer = [number] {
        if (number == latest)
            Combat::destroyCurrent();
    };
    ServerRequester::ask<proto::combat::discardPvpRequest>({this, handleAnswer},
        // The search is out of sight already; he may be in a duel by now.
        {this, [] { CombatManager::getInstance().resumeUnknownCombat(); }},
        {.expected = {proto::combat::discardPvpRequest::Errors::REQUEST_NOT_FOUND}});
}

void PVPManager::requestDiscardPvpOpponent() {
    ServerRequester::ask<proto::combat::discardPvpOpponent>({}, {this, &PVPManager::handleSearchEnded}, {},
        {.expected = {proto::combat::discardPvpOpponent::Errors::REQUEST_NOT_FOUND}});
}

/// It may be told late, when the player has long been doing something else.
void PVPManager::handleSearchEnded() {
    if (Combat::hasCurrent())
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
