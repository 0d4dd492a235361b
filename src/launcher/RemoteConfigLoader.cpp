#include "launcher/RemoteConfigLoader.h"

#include "corelib/LaunchParams.h"
#include "corelib/Logger.h"
#include "launcher/ApplicationUtils.h"
#include "launcher/WebHost.h"
#include "platform/Application.h"
#include "services/Configuration.h"

#include <array>

namespace launcher {

using corelib::Logger;
using services::Configuration;
using services::SmartURLLoader;

namespace {

// The first tries are short, since a lost packet is more likely than a slow host. 0: the usual time.
constexpr std::array<int, 5> IDLE_TIMEOUTS_MS{500, 1000, 5000, 0, 0};
constexpr int NEXT_CYCLE_DELAY_MS = 3000;
/// A version that has just come out may be ahead of its configuration.
constexpr int UNKNOWN_BUILD_DELAY_MS = 60'000;

} // namespace

void RemoteConfigLoader::load(Handlers handlers) {
    _handlers = std::move(handlers);
    _url = WebHost::address("/mobile/client_config/" + corelib::LaunchParams::version());
    Logger::logInfo(this, "load actual application config from " + _url);
    tryLoadRemoteConfig();
}

void RemoteConfigLoader::tryLoadRemoteConfig() {
    const int timeout = size_t(_tryCount) < IDLE_TIMEOUTS_MS.size() ? IDLE_TIMEOUTS_MS[size_t(_tryCount)] : 0;
    ++_tryCount;
    Logger::logInfo(this, "Try load remote config. Try count: " + std::to_string(_tryCount));
    send(_url, timeout, {this, &RemoteConfigLoader::handleReply}, {this, &RemoteConfigLoader::handleFail});
}

void RemoteConfigLoader::handleReply(const std::string&, std::string& document) {
    // Somebody on the way may have answered with a page of his own.
    auto& configuration = Configuration::getInstance();
    if (configuration.processConfig(document) && (!configuration.manifestUrl().empty() || isForbidden())) {
        finish();
        return;
    }
    Logger::logWarning(this, "the reply is no client configuration");
    handleFail();
}

/// Clients that are too old need to hear nothing else.
bool RemoteConfigLoader::isForbidden() const {
    return !ApplicationUtils::isCurrentVersionActual(
        corelib::LaunchParams::version(), Configuration::getInstance().minimalVersion());
}

/// All else may be over in a moment: a host with too much to do or an outdated certificate, and networks in which one
/// must log in first, where a page that asks for it answers for everybody.
bool RemoteConfigLoader::isBuildUnknown() const {
    constexpr int TOO_MANY_REQUESTS = 429;
    const int status = _loader->status();
    return status >= 400 && status < 500 && status != TOO_MANY_REQUESTS;
}

void RemoteConfigLoader::handleFail() {
    if (_isInternetFound)
        isBuildUnknown() ? tryLater(_handlers.error, UNKNOWN_BUILD_DELAY_MS)
                         : tryLater(_handlers.noHost, NEXT_CYCLE_DELAY_MS);
    else if (size_t(_tryCount) >= IDLE_TIMEOUTS_MS.size())
        testInternet();
    else
        tryLoadRemoteConfig();
}

void RemoteConfigLoader::testInternet() {
    const auto& site = platform::Application::getInstance().descriptor("publicSite");
    Logger::logInfo(this, "load test url from " + site);
    send(site, 0, {this, &RemoteConfigLoader::handleInternetFound},
        {this, [this] { tryLater(_handlers.noInternet, NEXT_CYCLE_DELAY_MS); }});
}

void RemoteConfigLoader::handleInternetFound() {
    _isInternetFound = true;
    tryLoadRemoteConfig();
}

void RemoteConfigLoader::tryLater(const Handler& tell, int milliseconds) {
    _nextCycle.start(milliseconds, whileAlive([this] {
        if (!_isInternetFound) // Otherwise once is enough: the host may have too much to do.
            _tryCount = 0;
        tryLoadRemoteConfig();
    }));
    tell();
}

void RemoteConfigLoader::send(const std::string& url, int idleTimeoutMilliseconds,
    SmartURLLoader::CompleteCallback complete, SmartURLLoader::FailCallback fail) {
    _loader = platform::create<SmartURLLoader>(std::move(complete), std::move(fail));
    _loader->load({.url = url, .idleTimeoutMilliseconds = idleTimeoutMilliseconds});
}

void RemoteConfigLoader::finish() {
    const Handler success = _handlers.success;
    dispose();
    success();
}

void RemoteConfigLoader::destroy() {
    if (_loader)
        _loader->dispose();
    _nextCycle.stop();
    _handlers = {};
}

} // namespace launcher
