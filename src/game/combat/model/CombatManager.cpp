#include "game/combat/model/CombatManager.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/CombatUserData.h"
#include "game/combat/model/IntroductionManager.h"
#include "game/combat/model/PveManager.h"
#include "game/core/CombatManagerEvent.h"
#include "game/core/Core.h"
#include "game/data/RewardsUtils.h"
#include "game/managers/ActivityManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/common.pb.h"
#include "proto/main.pb.h"
#include "services/analytics/Analytics.h"

namespace game::combat {

using core::CombatManagerEvent;
using core::Core;
using corelib::Logger;
using google::protobuf::Message;
using managers::ActivityManager;
using navigation::BaseScreenParams;
using navigation::ScreenManager;
using proto::combat::EventIds;

namespace {

constexpr int MODULE = proto::combat::ModId::MODULE_ID;
// Seconds that what the server has promised may take to reach us.
constexpr double LATENESS_OF_START = 5;
constexpr double LATENESS_OF_PHASE = 10;

/// For analytics.
corelib::Properties propertiesOf(const proto::combat::GameOverEvent& event) {
    using Type = proto::combat::gameOverEvent::CombatType;
    corelib::Properties properties{
        {"result", event.won() ? "win" : "lose"}, {"is_pve", event.combat_type() == Type::PVE_COMBAT}};
    if (event.combat_type() == Type::PVP_ARENA_COMBAT || event.combat_type() == Type::PVP_TOURNAMENT_COMBAT)
        properties.set("is_tournament", event.combat_type() == Type::PVP_TOURNAMENT_COMBAT);
    corelib::Value::List runes, levels, spells;
    for (const auto& worn :
        managers::ItemsManager::getInstance().getEquippedRunes(managers::UserManager::getInstance().cultId())) {
        runes.emplace_back(worn.itemData->artikulId());
        levels.emplace_back(worn.itemData->level());
        const auto& own = worn.itemData->artifactInfo()->spells();
        spells.insert(spells.end(), own.begin(), own.end());
    }
    properties.set("runes", runes);
    properties.set("rune_levels", levels);
    properties.set("rune_spells", spells);
    if (const auto& model = Combat::getCurrent()->model()) {
        if (model->isPveCombat())
            properties.set("pve_combat_id", model->pveCombatId());
        properties.set("opponent_user_id", model->instantPlayers().rightPlayer().userId());
    }
    data::RewardsUtils::getResourcesData(event.rewards()).addToLogProperties(properties, "reward");
    return properties;
}

} // namespace

CombatManager& CombatManager::getInstance() {
    static const auto instance = platform::create<CombatManager>();
    return *instance;
}

void CombatManager::handleInit() {
    corelib::DebugCommand::registerCallback("combat", {this, &CombatManager::executeDebugCommand});
    listenToServer(MODULE, {this, &CombatManager::handleServerEvent});
    listen(Combat::getState(), CombatState::CHANGE, {this, &CombatManager::handleCombatState});
    listen(PveManager::getInstance(), PveManager::COMBAT_PROMISED, {this, [this] { awaitNews(LATENESS_OF_START); }});
    completeInit();
}

void CombatManager::handleDeinit() {
    ActivityManager::getInstance().removeEventListener(
        ActivityManager::ACTIVITY_CHANGED, {this, &CombatManager::checkStartActivity});
    ActivityManager::getInstance().removeEventListener(
        ActivityManager::ACTIVITY_CHANGED, {this, &CombatManager::checkUnknownCombat});
    ScreenManager::getInstance().removeEventListener(
        ScreenManager::SCREEN_CHANGED, {this, &CombatManager::uncoverCombat});
    _gameOver.reset();
    _awaitedGame.release();
    _silence.stop();
    if (const auto introduction = std::exchange(_introduction, nullptr))
        introduction->dispose();
}

bool CombatManager::executeDebugCommand(const std::vector<std::string>& words) {
    const std::string what = words.empty() ? "" : words[0];
    bool* flag = what == "effects"  ? &_debugEffects
                 : what == "points" ? &_debugPoints
                 : what == "field"  ? &_debugFieldMatrix
                 : what == "bot"    ? &_debugShowBot
                                    : nullptr;
    if (flag)
        *flag = true;
    return flag != nullptr;
}

// --- The way in ---

void CombatManager::handleStartGame() {
    if (_gameOver) // It ended while the game was starting.
        finishGame();
    else if (ActivityManager::getInstance().activityData())
        checkStartActivity();
    else
        ActivityManager::getInstance().addEventListener(
            ActivityManager::ACTIVITY_CHANGED, {this, &CombatManager::checkStartActivity});
}

void CombatManager::checkStartActivity() {
    ActivityManager::getInstance().removeEventListener(
        ActivityManager::ACTIVITY_CHANGED, {this, &CombatManager::checkStartActivity});
    if (Combat::isInGame()) {
        uncoverCombat();
        return;
    }
    using proto::common::Activities;
    const int activityId = ActivityManager::getInstance().activityData()->activityId();
    const bool isOnHisWay = activityId == Activities::PREPARING_TO_COMBAT || activityId == Activities::READY_TO_COMBAT;
    if ((isOnHisWay || activityId == Activities::FIGHTING_IN_COMBAT) && !Combat::hasCurrent())
        Combat::getCurrent()->moveToRequestState(); // News wait until we know.
    if (isOnHisWay) {
        // It was asked when the session began: the search has gone on since, or has ended.
        resumeUnknownCombat();
    } else if (!resumeActivity() && !PveManager::getInstance().isAnyCombatCompleted()) {
        _introduction = platform::create<IntroductionManager>();
    }
}

/// The duel began while the game was starting: the first screen covers it, now or in a moment.
void CombatManager::uncoverCombat() {
    auto& screens = ScreenManager::getInstance();
    const platform::EventHandler again{this, &CombatManager::uncoverCombat};
    screens.removeEventListener(ScreenManager::SCREEN_CHANGED, again);
    if (screens.isOpeningScreen())
        screens.addEventListener(ScreenManager::SCREEN_CHANGED, again);
    else if (Combat::isInGame())
        screens.openScreenByName(ScreenNames::COMBAT);
}

void CombatManager::resumeUnknownCombat() {
    if (Combat::isInGame()) {
        if (Combat::getCurrent()->model()->isPveCombat()) // If it is won and gone, the map is right when he is back.
            PveManager::getInstance().refresh();
        requestGetGameInfo();
        return;
    }
    ActivityManager::getInstance().addEventListener(
        ActivityManager::ACTIVITY_CHANGED, {this, &CombatManager::checkUnknownCombat});
    ActivityManager::getInstance().requestActivity();
}

void CombatManager::awaitNews(double seconds) {
    _silence.stop(); // The news are here, and the next ones are promised.
    _silence = display::FrameClock::game().repeatCall({this, &CombatManager::resumeUnknownCombat}, seconds);
}

void CombatManager::checkUnknownCombat() {
    ActivityManager::getInstance().removeEventListener(
        ActivityManager::ACTIVITY_CHANGED, {this, &CombatManager::checkUnknownCombat});
    if (!resumeActivity() && Combat::hasCurrent() && !_gameOver) // Otherwise its end is being shown.
        requestGetGameInfo(); // Only who asks for the duel itself learns for certain whether there is one.
}

/// The server may deny the combat while its screen is on the way, where nobody can close it.
void CombatManager::openCombatScreen() {
    const auto combat = Combat::getCurrent();
    const auto params = std::make_shared<BaseScreenParams>();
    params->openCallback = whileAlive([this, combat] {
        if (!combat->isCurrent())
            leaveCombat();
    });
    ScreenManager::getInstance().openScreenByName(ScreenNames::COMBAT, params);
}

bool CombatManager::resumeActivity() {
    using proto::common::Activities;
    const auto activity = ActivityManager::getInstance().activityData();
    Logger::logInfo(this, "resumeActivity()", *activity);
    const auto countdown = activity->matchingTimer().value_or(corelib::CountdownData());
    switch (activity->activityId()) {
    case Activities::PREPARING_TO_COMBAT:
        Combat::getCurrent()->moveToMatchingState(countdown);
        ScreenManager::getInstance().openScreenByName(ScreenNames::PVP_MATCHER);
        return true;
    case Activities::READY_TO_COMBAT:
        Combat::getCurrent()->moveToPreparingState(countdown,
            CombatUserData(
                activity->matchingInfo() ? activity->matchingInfo()->opponent_info() : proto::combat::UserInfo()));
        ScreenManager::getInstance().openScreenByName(ScreenNames::PVP_MATCHER);
        return true;
    case Activities::FIGHTING_IN_COMBAT:
        if (Combat::isInGame())
            return true; // It goes on.
        // Who has been refused stays at home until there is something to be seen.
        if (Combat::getState().currentStateId() != CombatState::OUT)
            openCombatScreen();
        requestGetGameInfo();
        return true;
    default:
        return false;
    }
}

void CombatManager::handleServerEvent(int eventId, Message* message) {
    // Else he is still to be led there, however much is told of it.
    const bool isSeen = Combat::isInGame() && !_gameOver;
    if (eventId == EventIds::COMBAT_STARTED) {
        if (_gameOver || (Combat::hasCurrent() && Combat::getCurrent()->model()))
            leaveCombat(); // Whatever is still being shown of the last one, the server is done with it.
        // The player sees where he is before the duel begins.
        const auto params = std::make_shared<BaseScreenParams>();
        params->openCallback = {this, &CombatManager::requestGetGameInfo};
        ScreenManager::getInstance().openScreenByName(ScreenNames::COMBAT, params);
    } else if (eventId == EventIds::COMBAT_PHASE && message && isSeen) {
        const auto& phase = static_cast<const proto::combat::CombatPhaseEvent&>(*message);
        awaitNews(phase.next_turn_backtimer() / 1000.0 + LATENESS_OF_PHASE);
    } else if (eventId == EventIds::TURN_DONE && isSeen) {
        awaitNews(LATENESS_OF_PHASE); // Of the next turn, or of the end.
    } else if (eventId == EventIds::GAME_OVER && message) {
        handleGameOver(static_cast<const proto::combat::GameOverEvent&>(*message));
    }
}

/// A request that is still to be answered says by itself what has become of it.
void CombatManager::refresh() {
    const auto state = Combat::getState().currentStateId();
    if (state >= CombatState::MATCHING && state <= CombatState::GAME && !_gameOver)
        resumeUnknownCombat();
}

void CombatManager::requestGetGameInfo() {
    // Who is in the duel plays on. For everybody else it comes before all that a starting session asks.
    const bool isUrgent = !Combat::isInGame();
    if (isUrgent)
        _awaitedGame = Core::game().inputLocks().lock(true);
    Core::connection().pushCommand(
        ServerRequester::makeCommand<proto::combat::getGameInfo>({}, {this, &CombatManager::handleGameInfo}), isUrgent);
}

void CombatManager::handleGameInfo(const proto::combat::getGameInfo::Response& answer) {
    const bool isUnderWay = Combat::isInGame();
    if (!std::exchange(_awaitedGame, {}) && !isUnderWay)
        return; // It came twice, or the player has left meanwhile.
    if (answer.error_code() < 0 || !answer.has_game_info() ||
        !Combat::getCurrent()->moveToGameState(answer.game_info())) {
        handleNoGame(answer.error_code());
        return;
    }
    if (!isUnderWay) {
        // Not earlier: a dialogue that closes now would keep the screen away that is still to open.
        ScreenManager::getInstance().openScreenByName(ScreenNames::COMBAT);
        services::Analytics::event("combat", "started");
    }
    if (_gameOver)
        showEnd();
    else
        awaitNews(answer.game_info().turn_backtimer() / 1000.0 + LATENESS_OF_PHASE);
}

void CombatManager::handleNoGame(int errorCode) {
    Logger::logWarning(this, "an answer brings no combat: " + std::to_string(errorCode));
    const bool isAboutToStop = errorCode == proto::common::ServerErrors::SERVER_IN_STOP_MODE;
    if (_gameOver) {
        if (!Combat::getCurrent()->model()) // Otherwise the end is being shown.
            finishGame();
    } else if (!Combat::isInGame()) {
        handleNoGameYet(isAboutToStop);
    } else if (!isAboutToStop && errorCode != ClientCommand::UNREADABLE) {
        leaveCombat(); // These two tell nothing of the duel: the next silence asks once more.
    }
}

void CombatManager::handleNoGameYet(bool isServerAboutToStop) {
    const bool isGivenUp = Combat::hasCurrent() && Combat::getCurrent()->isGivenUp();
    if (isServerAboutToStop && !isGivenUp) {
        _silence = display::FrameClock::game().delayCall({this, &CombatManager::requestGetGameInfo}, LATENESS_OF_START);
        return;
    }
    const auto activity = ActivityManager::getInstance().activityData(); // Its screen may still be on the way.
    const bool hasBegun = ScreenManager::getInstance().currentScreenName() == ScreenNames::COMBAT ||
                          (activity && activity->activityId() == proto::common::Activities::FIGHTING_IN_COMBAT);
    if (Combat::getState().currentStateId() == CombatState::MATCHING && !isGivenUp && !hasBegun)
        Combat::getCurrent()->moveToIdleState(); // Nobody was found.
    else
        leaveCombat();
    if (hasBegun) // An answer may fail: he would lose it unseen.
        _silence =
            display::FrameClock::game().delayCall({this, &CombatManager::resumeUnknownCombat}, LATENESS_OF_START);
}

void CombatManager::requestGetMatchmakingHints(platform::Callback<void(const Hints& hints)> callback) {
    using proto::combat::getMatchmakingHints;
    ServerRequester::ask<getMatchmakingHints>({},
        {this, [callback = std::move(callback)](getMatchmakingHints::Response& answer) { callback(answer.hints()); }},
        {}, {.isQuiet = true, .isOptional = true});
}

// --- The way out ---

void CombatManager::handleGameOver(const proto::combat::GameOverEvent& event) {
    if (_gameOver)
        return;
    _gameOver = event;
    _silence.stop();
    CombatManagerEvent::dispatcher().dispatchEventWith(CombatManagerEvent::GAME_OVER, false, event);
    managers::UserProperties::sendEvent("combat", "over", propertiesOf(event));
    if (Combat::getCurrent()->model())
        showEnd();
    else if (!_awaitedGame && !Core::userState().isInitializing())
        finishGame(); // Otherwise the first screen would cover the result.
}

void CombatManager::showEnd() {
    Combat::getCurrent()->controller()->finish(_gameOver->won(), {this, &CombatManager::finishGame});
}

void CombatManager::finishGame() {
    if (!_gameOver)
        return; // The session has ended, and the picture with it.
    Logger::logInfo(this, "finishGame()");
    const auto combat = Combat::getCurrent();
    const bool isPve = _gameOver->combat_type() == proto::combat::gameOverEvent::CombatType::PVE_COMBAT;
    const int pveCombatId = combat->model() ? combat->model()->pveCombatId() : 0;
    combat->moveToResultState();

    std::shared_ptr<BaseScreenParams> params;
    if (isPve)
        params = std::make_shared<PveResultsScreenParams>(*_gameOver, pveCombatId);
    else
        params = std::make_shared<CombatResultsScreenParams>(*_gameOver);
    params->openCallback = {this, &CombatManager::exitFromResult};
    params->closeCallback = params->openCallback; // The player may not have waited for its pictures.
    if (!ScreenManager::getInstance().openScreenByName(
            isPve ? ScreenNames::PVE_RESULTS : ScreenNames::COMBAT_RESULTS, params))
        exitFromResult();
}

/// Also when the result comes into sight again later: then nothing is left to leave.
void CombatManager::exitFromResult() {
    if (_gameOver)
        leaveCombat();
}

void CombatManager::leaveCombat() {
    const bool isOut = Combat::getState().currentStateId() == CombatState::OUT;
    Combat::destroyCurrent();
    if (isOut) // Otherwise the change of the state has led here already.
        returnFromCombat();
}

void CombatManager::handleCombatState() {
    auto& screens = ScreenManager::getInstance();
    _silence.stop();
    switch (Combat::getState().currentStateId()) {
    case CombatState::OUT:
        returnFromCombat();
        break;
    case CombatState::MATCHING:
    case CombatState::PREPARING:
        // A session that is just starting hears nothing yet: it may believe for ever that an opponent is getting ready.
        awaitNews(Combat::getState().waiting()->countdown.countdown() + LATENESS_OF_START);
        screens.closeScreenByName(ScreenNames::USER);
        screens.closeScreenByName(ScreenNames::EVENT_TOURNAMENT_STARTED);
        break;
    case CombatState::GAME:
        for (const char* name : {ScreenNames::PVE_DIALOGUE, ScreenNames::PVE_RESULTS, ScreenNames::PVP_MATCHER})
            screens.closeScreenByName(name);
        break;
    case CombatState::IDLE:
    case CombatState::REQUEST:
    case CombatState::RESULT:
        break;
    }
}

void CombatManager::returnFromCombat() {
    auto& screens = ScreenManager::getInstance();
    screens.closeScreenByName(ScreenNames::COMBAT);
    screens.closeScreenByName(ScreenNames::PVP_MATCHER);
    _gameOver.reset();
    _awaitedGame.release();
    CombatManagerEvent::dispatcher().dispatchEventWith(CombatManagerEvent::RETURN_FROM_COMBAT);
    _introduction = nullptr; // It has heard.
}

} // namespace game::combat
