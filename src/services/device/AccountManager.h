#pragma once

#include "platform/Timer.h"
#include "platform/device/DeviceService.h"

#include <string>

namespace services {

/// Signs the player in to the device's own game services, in the background. Lives as long as the process.
class AccountManager : public platform::EventDispatcher {
public:
    /// The sign-in has ended, with or without a player.
    static constexpr std::string_view EVENT_AUTH_COMPLETED = "authCompleted";
    static constexpr int CHECK_STATUS_DELAY_MS = 3000;

    static AccountManager& getInstance();
    /// Tests begin without a player.
    static void destroyInstance();

    /// Does nothing while a sign-in runs, once a player is known, or where the device has no such services.
    void initialize();
    bool isAuthorizationNow() const { return _isAuthorizationNow; }
    /// Both are empty until known.
    const std::string& userAccountId() const { return _userAccountId; }
    const std::string& userAccountNick() const { return _userAccountNick; }

protected:
    AccountManager() = default;

private:
    void checkStatus();
    void handleSuccess();
    void handleError(platform::ServiceEvent& event);
    void handleDialog();
    void complete();

    bool _isAuthorizationNow = false;
    std::string _userAccountId;
    std::string _userAccountNick;
    platform::Timer _checkStatusTimer;
};

} // namespace services
