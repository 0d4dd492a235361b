#include "services/device/AccountManager.h"

#include "corelib/Logger.h"
#include "platform/device/Services.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/IAmplitudeController.h"

namespace services {

using corelib::Logger;
using platform::GameSignInService;

namespace {

constexpr std::string_view LOG_CATEGORY = "game services";

std::shared_ptr<AccountManager>& slot() {
    static std::shared_ptr<AccountManager> instance;
    return instance;
}

} // namespace

AccountManager& AccountManager::getInstance() {
    if (!slot())
        slot() = platform::create<AccountManager>();
    return *slot();
}

void AccountManager::destroyInstance() {
    if (const auto instance = std::exchange(slot(), nullptr))
        instance->dispose();
}

void AccountManager::initialize() {
    auto* service = GameSignInService::current();
    if (!service || _isAuthorizationNow || !_userAccountId.empty())
        return;
    Logger::logInfo(this, "initialize");
    _isAuthorizationNow = true;
    service->addEventListener(GameSignInService::SUCCEEDED, {this, &AccountManager::handleSuccess});
    service->addEventListener(GameSignInService::FAILED, {this, &AccountManager::handleError});
    service->addEventListener(GameSignInService::DIALOG_SHOWN, {this, &AccountManager::handleDialog});
    _checkStatusTimer.start(CHECK_STATUS_DELAY_MS, {this, &AccountManager::checkStatus});
    service->start(Logger::isDebugger());
}

void AccountManager::checkStatus() {
    auto* service = GameSignInService::current();
    const bool isSignedIn = service && service->isSignedIn();
    Logger::logInfo(this, "check status, isAuthenticated:", isSignedIn);
    if (isSignedIn || !service) {
        complete();
        return;
    }
    Logger::logInfo(this, "try authenticate");
    _checkStatusTimer.restart();
    service->signIn();
}

void AccountManager::handleSuccess() {
    Logger::logInfo(this, "silent auth success");
    complete();
}

void AccountManager::handleError(platform::ServiceEvent& event) {
    Logger::logError(this, "silent auth error", event.text);
    Analytics::event(LOG_CATEGORY, "silent auth error");
    complete();
}

void AccountManager::handleDialog() {
    Logger::logInfo(this, "dialog appear");
    Analytics::event(LOG_CATEGORY, "dialog appear");
    _checkStatusTimer.stop(); // The player takes the time it takes.
}

void AccountManager::complete() {
    if (!std::exchange(_isAuthorizationNow, false))
        return;
    _checkStatusTimer.stop();
    if (auto* service = GameSignInService::current()) {
        service->removeEventListener(GameSignInService::SUCCEEDED, {this, &AccountManager::handleSuccess});
        service->removeEventListener(GameSignInService::FAILED, {this, &AccountManager::handleError});
        service->removeEventListener(GameSignInService::DIALOG_SHOWN, {this, &AccountManager::handleDialog});
        const auto player = service->isSignedIn() ? service->player() : GameSignInService::Player();
        _userAccountId = player.id;
        _userAccountNick = player.name;
    }
    if (const auto analytics = Analytics::getControllerForAmplitude(); analytics && !_userAccountId.empty()) {
        corelib::Properties player = {{"playerId", _userAccountId}, {"playerName", _userAccountNick}};
        analytics->setUserProperties(player);
        analytics->event(LOG_CATEGORY, "connected", player);
    }
    dispatchEventWith(EVENT_AUTH_COMPLETED);
}

} // namespace services
