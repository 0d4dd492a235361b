#pragma once

#include "platform/device/DeviceService.h"

#include <string>
#include <vector>

namespace services {

/// The social network. Where the device has none, all is answered at once and nobody is ever logged in. Lives as long
/// as the process.
class FacebookProvider : public platform::Object {
public:
    struct LoginResult {
        bool isSuccess = false;
        bool isCancelled = false;
        std::string error;
    };
    using LoginCallback = platform::Callback<void(const LoginResult&)>;
    /// JSON; empty where there is no network.
    using ProfileCallback = platform::Callback<void(const std::string& profile)>;

    static FacebookProvider& getInstance();

    void initialize(const std::string& appId, platform::Callback<void()> onInitializationFinished = {});
    void startSession(const std::vector<std::string>& permissions, LoginCallback sessionOpenedCallBack);
    void requestUserInfo(ProfileCallback resultCallback);
    void stopSession();

protected:
    FacebookProvider() = default;

private:
    void handleInit();
    void handleLogin(platform::ServiceEvent& result);
    void finishLogin(const LoginResult& result);
    void handleProfile(platform::ServiceEvent& event);

    platform::Callback<void()> _onInitializationFinishedCallBack;
    LoginCallback _onSessionOpenedCallBack;
    ProfileCallback _profileCallback;
};

} // namespace services
