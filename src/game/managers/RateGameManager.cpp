#include "game/managers/RateGameManager.h"

#include "corelib/GameCookie.h"
#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "game/core/CombatManagerEvent.h"
#include "game/core/Core.h"
#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/PopupWindowManager.h"
#include "proto/combat.pb.h"
#include "services/KayakoController.h"
#include "services/analytics/Analytics.h"

namespace game::managers {

using core::CombatManagerEvent;
using core::Core;
using corelib::GameCookie;
using corelib::Logger;
using navigation::IPlayerWindows;
using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;
using navigation::Turn;
using services::Analytics;

namespace {

constexpr std::string_view SCOPE = "rate_game";
constexpr std::string_view STATUS = "status";
constexpr std::string_view RATING = "rating";

bool isOpen(const std::string& status) {
    return status == RateGameStatus::STATUS_UNKNOWN || status == RateGameStatus::STATUS_UNKNOWN_WITH_LATER_ASK ||
           status == RateGameStatus::STATUS_LIKE_WITH_LATER_RATE;
}

} // namespace

RateGameManager& RateGameManager::getInstance() {
    static const auto instance = platform::create<RateGameManager>();
    return *instance;
}

void RateGameManager::initInstance() {
    GameManager::initInstance();
    UserProperties::addPart({this, &RateGameManager::getPropertiesForLogging});
}

void RateGameManager::handleInit() {
    _status = GameCookie::getString(STATUS, SCOPE, RateGameStatus::STATUS_UNKNOWN);
    _rating = int(GameCookie::getNumber(RATING, SCOPE));
    if (_isEnabled && Core::platformDataProvider() && isOpen(_status))
        countWins();
    completeInit();
    corelib::DebugCommand::registerCallback("rate", {this, &RateGameManager::executeDebugCommand});
}

void RateGameManager::countWins() {
    listen(CombatManagerEvent::dispatcher(), CombatManagerEvent::GAME_OVER, {this, &RateGameManager::handleGameOver});
}

void RateGameManager::stopCountingWins() {
    CombatManagerEvent::dispatcher().removeEventListener(
        CombatManagerEvent::GAME_OVER, {this, &RateGameManager::handleGameOver});
}

void RateGameManager::handleGameOver(const platform::Event& event) {
    const auto* gameOver = event.data<proto::combat::GameOverEvent>();
    if (gameOver && gameOver->won() && UserManager::getInstance().userLevel() >= LEVEL_TO_ASK)
        ++_wins;
    if (_wins < WINS_TO_ASK)
        return;
    _wins = 0;
    PopupWindowManager::getInstance().addPopupToQueue(
        PopupWindowTypes::TYPE_RATE_GAME, {this, &RateGameManager::showRateGameWindow});
}

void RateGameManager::showRateGameWindow(const Turn& turn) {
    if (isOpen(_status))
        IPlayerWindows::getInstance().showRateGame([turn] { turn.complete(); });
    else
        Logger::logWarning(this, "Status \"" + _status + "\" not valid status this window");
}

void RateGameManager::pushStatus(const std::string& status) {
    _status = status;
    Logger::logInfo(this, "set status: " + status);
    GameCookie::setValue(STATUS, status, SCOPE);
    raise(CHANGE_STATUS, status);
    const auto properties = getPropertiesForLogging();
    UserProperties::send(properties);
    Analytics::event("rate game", "change status", properties);
    stopCountingWins();
}

void RateGameManager::confirmRating(int rating) {
    _rating = rating;
    GameCookie::setValue(RATING, rating, SCOPE);
    Logger::logInfo(this, "set rating: " + std::to_string(rating));
    raise(RATING_SELECTED);
}

void RateGameManager::rateInStore() {
    pushStatus(RateGameStatus::STATUS_LIKE_WITH_RATE_IN_STORE);
    if (auto* platform = Core::platformDataProvider())
        platform->rateInStore();
}

void RateGameManager::sendFeedback(const std::string& text) {
    pushStatus(RateGameStatus::STATUS_DISLIKE_WITH_FEEDBACK);
    services::KayakoController::sendFeedback(_rating, text, UserManager::getInstance().nick());
}

corelib::Properties RateGameManager::getPropertiesForLogging() const {
    return {{"rate_status", _status}, {"rate_rating", _rating}};
}

bool RateGameManager::executeDebugCommand(const std::vector<std::string>& words) {
    const std::string what = words.empty() ? "" : words[0];
    if (what == "reset") {
        _status = RateGameStatus::STATUS_UNKNOWN;
        _rating = 0;
    } else if (what == "enable") {
        countWins();
    } else if (what == "show") {
        showRateGameWindow({});
    } else {
        return false;
    }
    return true;
}

} // namespace game::managers
