#pragma once

#include "corelib/Properties.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "platform/Timer.h"

#include <string>
#include <vector>

namespace proto::auth {
class LoginResponse;
class RegisterInfo;
} // namespace proto::auth

namespace game::managers {

/// Opens each session on the server: logs the player in by the device's key or by the account of the store's game
/// services, and registers whoever the server does not know. The device's key is the player's only proof: it is kept on
/// the device, and no log or report ever holds it.
class AuthorizationManager : public GameManager {
public:
    using CodeHandler = platform::Callback<void(int code)>;

    static AuthorizationManager& getInstance();

    /// Waits for a sign-in that is running. With a handler it goes on with the present session; where that can't be, a
    /// new one begins.
    void login(Handler sessionContinued = {});

    using NickRefused =
        platform::Callback<void(const std::string& nick, int code, const std::vector<std::string>& suggested)>;
    /// For a player who wants another name.
    void requestCheckNick(
        const std::string& nick, platform::Callback<void(const std::string& nick)> free, NickRefused refused);

    // Two accounts become one: a key made here is typed in there.
    void requestGenerateMergeKey(platform::Callback<void(const std::string& key)> succeeded, CodeHandler failed = {});
    void requestGetUserIdByMergeKey(const std::string& key, CodeHandler succeeded, CodeHandler failed);
    void requestMergeTwoAccounts(int selectedUserId, const std::string& key, CodeHandler succeeded, CodeHandler failed);

    /// For reports and analytics, as soon as it is known.
    void saveUserId(int userId);
    /// Of the present session; 0 when the login's answer did not tell it.
    int userId() const { return _userId; }
    bool isTester() const { return _isTester; }
    bool isCheater() const { return _isCheater; }
    static std::string platformUserId();

    /// The game runs on no platform: a screen asks who plays.
    static bool isDevPlatform();
    static std::string deviceKey();
    static void saveDeviceKey(const std::string& key);
    /// Makes a new account and logs in with it.
    void autoRegistration();
    corelib::Properties getPropertiesForLogging() const;

protected:
    AuthorizationManager() = default;
    void initInstance() override;
    void handleInit() override;
    void handleDeinit() override;

private:
    void writeDeviceKey();

    void sendLogin();
    void handleLogin(proto::auth::LoginResponse& answer);
    void handleLoginError(int code);
    void stopForGood(const std::string& word, bool needStartupInfo);

    void checkNickForRegistration(const std::string& nick);
    std::shared_ptr<ClientCommand> makeNickCheck(
        const std::string& nick, platform::Callback<void(const std::string&)> free, NickRefused refused);
    void registration(const std::string& nick);
    void handleRegistered(const ClientCommand& command, int code);

    void sendPushToken();
    void handleAuthEvent(int eventId);
    void handleSystemEvent(int eventId, Message* event);
    void handleDisconnect(int code);

    Handler _sessionContinued; ///< While a login goes on with a session.
    int _registrationRounds = 0;
    int _timesForgotten = 0; ///< Since he was known last, however many lines and sessions ago.
    int _userId = 0;
    bool _isTester = false;
    bool _isCheater = false;
    platform::Timer _deviceKeyTimer;
    platform::Timer _loginTimer;
};

} // namespace game::managers
