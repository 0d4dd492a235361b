#include "services/device/FacebookProvider.h"

#include "corelib/Logger.h"
#include "platform/device/Services.h"

namespace services {

using platform::SocialService;

FacebookProvider& FacebookProvider::getInstance() {
    static const auto instance = platform::create<FacebookProvider>();
    return *instance;
}

void FacebookProvider::initialize(const std::string& appId, platform::Callback<void()> onInitializationFinished) {
    _onInitializationFinishedCallBack = std::move(onInitializationFinished);
    auto* service = SocialService::current();
    if (!service) {
        handleInit();
        return;
    }
    service->addEventListener(SocialService::INITIALIZED, {this, &FacebookProvider::handleInit});
    service->addEventListener(SocialService::LOGIN_RESULT, {this, &FacebookProvider::handleLogin});
    service->addEventListener(SocialService::PROFILE_RECEIVED, {this, &FacebookProvider::handleProfile});
    service->start(appId);
}

void FacebookProvider::handleInit() {
    corelib::Logger::logInfo(this, "onInit()");
    std::exchange(_onInitializationFinishedCallBack, {})();
}

void FacebookProvider::startSession(const std::vector<std::string>& permissions, LoginCallback sessionOpenedCallBack) {
    _onSessionOpenedCallBack = std::move(sessionOpenedCallBack);
    if (auto* service = SocialService::current())
        service->login(permissions);
    else
        finishLogin({.isCancelled = true, .error = "not supported on current platform"});
}

void FacebookProvider::handleLogin(platform::ServiceEvent& result) {
    finishLogin({result.level == "succeeded", result.level == "cancelled", result.text});
}

void FacebookProvider::finishLogin(const LoginResult& result) {
    corelib::Logger::log(this, std::string("Login Facebook result: ") + (result.isSuccess ? "true" : "false") +
                                   ", userCancelled: " + (result.isCancelled ? "true" : "false") +
                                   ", error: " + result.error);
    std::exchange(_onSessionOpenedCallBack, {})(result);
}

void FacebookProvider::requestUserInfo(ProfileCallback resultCallback) {
    _profileCallback = std::move(resultCallback);
    if (auto* service = SocialService::current())
        service->requestProfile(
            "id, cover, name, first_name, last_name, age_range, link, gender, locale, picture, timezone, "
            "updated_time, verified, email, currency");
    else
        std::exchange(_profileCallback, {})("");
}

void FacebookProvider::handleProfile(platform::ServiceEvent& event) {
    std::exchange(_profileCallback, {})(event.text);
}

void FacebookProvider::stopSession() {
    if (auto* service = SocialService::current())
        service->logout();
}

} // namespace services
