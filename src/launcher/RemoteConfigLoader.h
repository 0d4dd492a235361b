#pragma once

#include "platform/Timer.h"
#include "services/SmartURLLoader.h"

namespace launcher {

/// Fetches the client configuration from the web host, the game's first request. It is patient with the network and
/// tells a missing internet from a client that the host no longer knows. Used once.
class RemoteConfigLoader : public platform::Object {
public:
    using Handler = platform::Callback<void()>;

    struct Handlers {
        Handler success;    ///< `Configuration` holds the document.
        Handler error;      ///< The host has no configuration for this build, or not yet.
        Handler noInternet; ///< Each time it turns out so; the loader goes on trying.
        Handler noHost;     ///< The same where the internet is there, and the host has no answer.
    };
    /// Ends in success; until then it goes on trying.
    void load(Handlers handlers);

protected:
    RemoteConfigLoader() = default;
    void destroy() override;

private:
    void tryLoadRemoteConfig();
    void handleReply(const std::string& url, std::string& document);
    bool isForbidden() const;
    bool isBuildUnknown() const;
    void handleFail();
    void testInternet();
    void handleInternetFound();
    void tryLater(const Handler& tell, int milliseconds);
    void send(const std::string& url, int idleTimeoutMilliseconds, services::SmartURLLoader::CompleteCallback complete,
        services::SmartURLLoader::FailCallback fail);
    void finish();

    Handlers _handlers;
    std::string _url;
    int _tryCount = 0;
    bool _isInternetFound = false;
    std::shared_ptr<services::SmartURLLoader> _loader;
    platform::Timer _nextCycle;
};

} // namespace launcher
