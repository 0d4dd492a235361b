#include "game/managers/AuthorizationManager.h"

#include "corelib/GameCookie.h"
#include "corelib/LaunchParams.h"
#include "corelib/Logger.h"
#include "game/core/ClientPlatform.h"
#include "game/core/Core.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AdvertisingManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "platform/LocalStore.h"
#include "platform/Utf8.h"
#include "proto/Names.h"
#include "proto/auth.pb.h"
#include "proto/services.pb.h"
#include "proto/system.pb.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/IAmplitudeController.h"
#include "services/device/AccountManager.h"
#include "services/notifications/NotificationManager.h"

namespace game::managers {

namespace auth = proto::auth;
using core::Core;
using core::GameErrorsProcessor;
using corelib::GameCookie;
using corelib::LaunchParams;
using corelib::Logger;
using navigation::IPlayerWindows;
using navigation::ScreenManager;
using services::AccountManager;
using services::Analytics;
using services::NotificationManager;

namespace {

constexpr int AUTH = auth::ModId::MODULE_ID;
constexpr int SYSTEM = proto::system::ModId::MODULE_ID;

// What the server answers to a login that it refuses.
constexpr int LOGIN_ERROR_ACCOUNT_NOT_FOUND = -1;
constexpr int LOGIN_ERROR_USER_LIMIT_EXCEDED = -2;
constexpr int LOGIN_ERROR_TEST_MODE = -3;
constexpr int LOGIN_ERROR_INVALID_SESSION = -4;
constexpr int LOGIN_ERROR_USER_BANNED = -200;

constexpr int DEFAULT_APPEARANCE = 188;
constexpr int MOST_REGISTRATION_ROUNDS = 5;
constexpr const char* DEVICE_KEY = "deviceKey";
constexpr const char* FORMER_DEVICE_KEYS = "formerDeviceKeys";
constexpr const char* KNOWN_ACCOUNTS = "knownAccounts"; ///< Of the store's games: who has played here.
constexpr int DEVICE_KEY_PAUSE = 10'000;
constexpr int MOST_TIMES_FORGOTTEN = 5;
constexpr int LOGIN_PAUSE = 5'000;

/// Who cuts what he suggests within a letter refuses the half of it.
std::string withoutBrokenLetters(const std::string& nick) {
    auto letters = platform::fromUtf8(nick);
    std::erase(letters, U'\uFFFD');
    return platform::toUtf8(letters);
}

bool isSocial() {
    return !AuthorizationManager::platformUserId().empty();
}

/// He has played on this device: the server must know him.
bool isKnown() {
    return isSocial()
               ? GameCookie::getSet(KNOWN_ACCOUNTS, GameCookie::SCOPE_AUTH).has(AuthorizationManager::platformUserId())
               : !AuthorizationManager::deviceKey().empty();
}

void keep(const char* list, const std::string& text) {
    auto all = GameCookie::getSet(list, GameCookie::SCOPE_AUTH);
    all.add(text);
    GameCookie::setSet(list, all, GameCookie::SCOPE_AUTH);
}

void fill(proto::common::SocialId& id) {
    id.set_social_id(core::ClientPlatform::ID);
    id.set_social_account_id(AuthorizationManager::platformUserId());
}

} // namespace

AuthorizationManager& AuthorizationManager::getInstance() {
    static const auto instance = platform::create<AuthorizationManager>();
    return *instance;
}

void AuthorizationManager::initInstance() {
    GameManager::initInstance();
    UserProperties::addPart({this, &AuthorizationManager::getPropertiesForLogging});
}

std::string AuthorizationManager::platformUserId() {
    return AccountManager::getInstance().userAccountId();
}

bool AuthorizationManager::isDevPlatform() {
    return !Core::platformDataProvider();
}

std::string AuthorizationManager::deviceKey() {
    return GameCookie::getString(DEVICE_KEY, GameCookie::SCOPE_AUTH);
}

/// Nobody else knows the one that it takes the place of: it is kept, for whoever finds out that he still needs it.
void AuthorizationManager::saveDeviceKey(const std::string& key) {
    if (const std::string former = deviceKey(); !former.empty())
        keep(FORMER_DEVICE_KEYS, former);
    GameCookie::setValue(DEVICE_KEY, key, GameCookie::SCOPE_AUTH);
    getInstance().writeDeviceKey();
}

/// Without it the next start would make a new player: it is tried until the disk takes it.
void AuthorizationManager::writeDeviceKey() {
    if (platform::LocalStore::getInstance().flush(GameCookie::SCOPE_AUTH))
        return;
    Logger::logError(this, "The device's key can't be written");
    _deviceKeyTimer.start(DEVICE_KEY_PAUSE, {this, &AuthorizationManager::writeDeviceKey});
}

void AuthorizationManager::handleInit() {
    Core::connection().addModuleAllEventsHandler(AUTH, {this, &AuthorizationManager::handleAuthEvent});
    Core::connection().addModuleAllEventsHandler(SYSTEM, {this, &AuthorizationManager::handleSystemEvent});
}

/// A sign-in may outlast the session: it is the next one's own business when to log in.
void AuthorizationManager::handleDeinit() {
    _sessionContinued = nullptr;
    _registrationRounds = 0;
    _loginTimer.stop();
    AccountManager::getInstance().removeEventListener(
        AccountManager::EVENT_AUTH_COMPLETED, {this, &AuthorizationManager::sendLogin});
}

// --- Login ---

void AuthorizationManager::login(Handler sessionContinued) {
    _sessionContinued = std::move(sessionContinued); // Of two logins while the sign-in runs, the later one's counts.
    auto& account = AccountManager::getInstance();
    if (account.isAuthorizationNow())
        account.addEventListener(AccountManager::EVENT_AUTH_COMPLETED, {this, &AuthorizationManager::sendLogin});
    else
        sendLogin();
}

void AuthorizationManager::sendLogin() {
    _loginTimer.stop();
    AccountManager::getInstance().removeEventListener(
        AccountManager::EVENT_AUTH_COMPLETED, {this, &AuthorizationManager::sendLogin});
    const AnswerCallback handler{this, &AuthorizationManager::handleLogin};
    std::shared_ptr<ClientCommand> command;
    if (isSocial()) {
        auth::loginSocial::Request request;
        fill(*request.mutable_social_id());
        request.set_auth_hash(LaunchParams::version());
        request.set_auth_hash_base(deviceKey());
        command = ServerRequester::makeCommand<auth::loginSocial, auth::LoginResponse>(request, handler);
    } else {
        auth::loginByDevice::Request request;
        request.set_key_string(deviceKey() + "|" + LaunchParams::version());
        command = ServerRequester::makeCommand<auth::loginByDevice, auth::LoginResponse>(request, handler);
    }
    Core::connection().sendAuthCommand(command);
}

void AuthorizationManager::handleLogin(auth::LoginResponse& answer) {
    if (answer.error_code() < 0) {
        handleLoginError(answer.error_code());
        return;
    }
    if (answer.session_id().empty()) { // Nothing could ever be asked of the server.
        stopForGood("no_session", true);
        return;
    }
    if (_sessionContinued && answer.user_id() != 0 && answer.user_id() != _userId) {
        Core::reinit(); // Two accounts have become one: what he pays for must not go to the other.
        return;
    }
    LaunchParams::setAppParamValue(LaunchParams::TUID, answer.tuid());
    _timesForgotten = 0;
    if (isSocial() && !isKnown())
        keep(KNOWN_ACCOUNTS, platformUserId());
    _userId = answer.user_id();
    _isTester = answer.flags() & auth::loginResponse::UserFlags::TESTER;
    _isCheater = answer.flags() & auth::loginResponse::UserFlags::CHEATER;
    Core::connection().setSessionId(answer.session_id());
    if (isDevPlatform())
        ScreenManager::getInstance().closeScreenByName(ScreenNames::DEV_ENTER);
    UserProperties::send({{"is_tester", _isTester}, {"is_cheater", _isCheater}});
    const auto sessionContinued = std::exchange(_sessionContinued, nullptr);
    completeInit();
    sessionContinued();
    sendPushToken();
}

void AuthorizationManager::handleLoginError(int code) {
    Logger::logInfo(this, "handleErrorLogin()", code);
    switch (code) {
    case LOGIN_ERROR_ACCOUNT_NOT_FOUND:
        if (isDevPlatform())
            break; // There the screen still waits for a better key.
        // A server that is just starting may be wrong: only when it stays with it, a new player's key takes the place.
        if (!isKnown() || ++_timesForgotten >= MOST_TIMES_FORGOTTEN) {
            autoRegistration();
            break;
        }
        Core::showFatalError(Core::platformLoader().localeText("app_server_reconnect"), false);
        _loginTimer.start(LOGIN_PAUSE, {this, &AuthorizationManager::sendLogin});
        break;
    case LOGIN_ERROR_USER_LIMIT_EXCEDED:
        stopForGood("max_online", false);
        break;
    case LOGIN_ERROR_TEST_MODE:
        stopForGood("test_mode", true);
        break;
    case LOGIN_ERROR_INVALID_SESSION:
        Core::reinit();
        break;
    case LOGIN_ERROR_USER_BANNED:
        stopForGood("user_banned", false);
        break;
    default: // Unknown to us, but the player must not wait without a word.
        stopForGood(std::to_string(code), true);
        break;
    }
}

void AuthorizationManager::stopForGood(const std::string& word, bool needStartupInfo) {
    Analytics::error("loginError", word);
    Core::deinit(word);
    Core::showFatalError(Core::platformLoader().localeText("app_server_not_available"), needStartupInfo);
}

// --- Registration ---

void AuthorizationManager::autoRegistration() {
    Analytics::event("registration", "start");
    checkNickForRegistration(AccountManager::getInstance().userAccountNick());
}

void AuthorizationManager::checkNickForRegistration(const std::string& nick) {
    if (++_registrationRounds > MOST_REGISTRATION_ROUNDS) {
        stopForGood("registration", true);
        return;
    }
    Analytics::event("registration", "check nick", {{"nick", nick}});
    Core::connection().sendAuthCommand(makeNickCheck(nick, {this, &AuthorizationManager::registration},
        whileAlive([this](const std::string&, int, const std::vector<std::string>& suggested) {
            if (suggested.empty())
                checkNickForRegistration("");
            else
                registration(suggested.front());
        })));
}

void AuthorizationManager::registration(const std::string& nick) {
    auth::RegisterInfo info;
    info.set_nick(withoutBrokenLetters(nick));
    info.set_appearance(DEFAULT_APPEARANCE);
    info.set_tuid(LaunchParams::getAppParamValue(LaunchParams::TUID));
    info.set_referer_id("");
    const std::string campaign = LaunchParams::getAppParamValue(LaunchParams::CAMPAIGN);
    if (!campaign.empty())
        info.set_campaign(campaign);

    std::shared_ptr<ClientCommand> command;
    if (isSocial()) {
        auth::registerSocial::Request request;
        fill(*request.mutable_social_id());
        *request.mutable_register_info() = info;
        request.set_auth_hash(LaunchParams::version());
        request.set_auth_hash_base(deviceKey());
        command = ServerRequester::makeCommand<auth::registerSocial>(
            request, whileAlive([this](proto::common::DefaultResponse& answer, ClientCommand& sent) {
                if (answer.error_code() >= 0)
                    keep(KNOWN_ACCOUNTS, platformUserId());
                handleRegistered(sent, answer.error_code());
            }));
    } else {
        auth::registerByDevice::Request request;
        *request.mutable_register_info() = info;
        request.set_platform(core::ClientPlatform::ID);
        command = ServerRequester::makeCommand<auth::registerByDevice>(
            request, whileAlive([this](auth::registerByDevice::Response& answer, ClientCommand& sent) {
                if (answer.error_code() >= 0)
                    saveDeviceKey(answer.key_string());
                handleRegistered(sent, answer.error_code());
            }));
    }
    Core::connection().sendAuthCommand(command);
}

void AuthorizationManager::handleRegistered(const ClientCommand& command, int code) {
    using Errors = auth::registerByDevice::Errors;
    if (code >= 0) {
        _timesForgotten = 0; // What knows the players may need a moment to know the new one.
        saveUserId(code);
        Analytics::event("registration", "user registered");
        if (_sessionContinued)
            Core::reinit(); // The present one belongs to the account that the server has forgotten.
        else
            login();
    } else if (code == Errors::NICK_INADMISSIBLE) {
        Logger::logError(this, "registration failed");
        checkNickForRegistration("");
    } else {
        GameErrorsProcessor::getInstance().handleServerResponseError(this, command, code, Errors::Value_descriptor());
        // The loading screen hides that window. Not for good: when a server that was stopping is back, he gets in.
        Core::showFatalError(Core::platformLoader().localeText("app_server_not_available"));
    }
}

void AuthorizationManager::requestCheckNick(
    const std::string& nick, platform::Callback<void(const std::string&)> free, NickRefused refused) {
    // Ahead of the queue, but of the session: what a lost connection swallows is asked again.
    Core::connection().pushCommand(makeNickCheck(nick, std::move(free), std::move(refused)), true);
}

std::shared_ptr<ClientCommand> AuthorizationManager::makeNickCheck(
    const std::string& nick, platform::Callback<void(const std::string&)> free, NickRefused refused) {
    auth::checkNick::Request request;
    request.set_nick(nick);
    request.set_lang_code(dic().getCurrentLangCode());
    return ServerRequester::makeCommand<auth::checkNick>(
        request, whileAlive([nick, free, refused](auth::checkNick::Response& answer) {
            if (answer.error_code() >= 0)
                free(nick);
            else
                refused(nick, answer.error_code(), {answer.suggested_nicks().begin(), answer.suggested_nicks().end()});
        }));
}

void AuthorizationManager::saveUserId(int userId) {
    const std::string id = std::to_string(userId);
    auto& header = Logger::additionalHeaderInfo();
    std::erase_if(header, [](const auto& entry) { return entry.first == "Game user id"; });
    header.emplace_back("Game user id", id);
    if (const auto& analytics = Analytics::getControllerForAmplitude())
        analytics->setUserId(id);
    AdvertisingManager::getInstance().initialize(userId);
}

corelib::Properties AuthorizationManager::getPropertiesForLogging() const {
    return {{"tuid", LaunchParams::getAppParamValue(LaunchParams::TUID)}};
}

void AuthorizationManager::sendPushToken() {
    auto& notifications = NotificationManager::getInstance();
    const platform::EventHandler again{this, &AuthorizationManager::sendPushToken};
    notifications.removeEventListener(services::NotificationManagerEvent::TOKEN_RECEIVED_OK, again);
    if (!notifications.pushTokenReceived()) {
        notifications.addEventListener(services::NotificationManagerEvent::TOKEN_RECEIVED_OK, again);
        return;
    }
    if (notifications.pushToken().empty()) {
        Logger::logInfo(this, "Ignore empty notification token");
        return;
    }
    proto::services::sendPushToken::Request request;
    request.set_push_token(notifications.pushToken());
    request.set_lang_code(dic().getCurrentLangCode());
    ServerRequester::ask<proto::services::sendPushToken, proto::common::EmptyResponse>(
        request, {}, {}, {.isOptional = true});
}

// --- Merging accounts ---

void AuthorizationManager::requestGenerateMergeKey(
    platform::Callback<void(const std::string&)> succeeded, CodeHandler failed) {
    ServerRequester::ask<auth::generateMergeKey>(
        {this, [succeeded](const auth::generateMergeKey::Response& answer) { succeeded(answer.merge_key()); }},
        std::move(failed));
}

namespace {

template <class Command>
void askToMerge(const typename Command::Request& request, AuthorizationManager::CodeHandler succeeded,
    AuthorizationManager::CodeHandler failed) {
    using Errors = auth::mergeTwoAccounts::Errors;
    ServerRequester::ask<Command>(request,
        [succeeded](const proto::common::DefaultResponse& answer) { succeeded(answer.error_code()); },
        std::move(failed),
        // The player is told by the page that asked; only what nobody expects is reported.
        {.expected = {Errors::NO_SUCH_MERGE_KEY, Errors::MERGE_KEY_EXPIRED}});
}

} // namespace

void AuthorizationManager::requestGetUserIdByMergeKey(
    const std::string& key, CodeHandler succeeded, CodeHandler failed) {
    auth::getUserIdByMergeKey::Request request;
    request.set_merge_key(key);
    askToMerge<auth::getUserIdByMergeKey>(request, std::move(succeeded), std::move(failed));
}

void AuthorizationManager::requestMergeTwoAccounts(
    int selectedUserId, const std::string& key, CodeHandler succeeded, CodeHandler failed) {
    auth::mergeTwoAccounts::Request request;
    request.set_selected_user_id(selectedUserId);
    request.set_merge_key(key);
    askToMerge<auth::mergeTwoAccounts>(request, std::move(succeeded), std::move(failed));
}

// --- The server ends or threatens the session ---

void AuthorizationManager::handleAuthEvent(int eventId) {
    if (eventId != auth::EventIds::CLOSE_SESSION)
        return;
    Core::deinit("close session event");
    Core::showFatalError(dic().getText("info_window.next_session.description"), false);
}

void AuthorizationManager::handleSystemEvent(int eventId, Message* event) {
    if (eventId == proto::system::EventIds::SERVER_IS_READY_TO_STOP)
        IPlayerWindows::getInstance().showSoftStopNotice();
    else if (const auto* closed = dynamic_cast<proto::system::ConnectionClosedEvent*>(event))
        handleDisconnect(closed->disconnect_code());
}

void AuthorizationManager::handleDisconnect(int code) {
    using Code = proto::system::DisconnectCode;
    if (code == Code::REPLACE_SOCKET)
        return;
    if (code == Code::DEL_SESSION || code == Code::INVALID_SESSION_ID ||
        (code == Code::REQUEST_RATE_TOO_HIGH && Core::connection().askOneByOne())) {
        Core::reinit();
        return;
    }
    GameErrorsProcessor::getInstance().reportSilently(
        this, "Disconnect: " + proto::Names::constant(Code::Value_descriptor(), code));
    Core::deinit("connection closed");
    Core::showFatalError(Core::platformLoader().localeText("disconnect"), false);
}

} // namespace game::managers
