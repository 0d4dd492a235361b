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
        Handler error;      ///< The internet is there, a configuration for this build is not.
        Handler noInternet; ///< Each time the host can't be reached; the loader goes on trying.
    };
    /// Ends in exactly one of success and error.
    void load(Handlers handlers);

protected:
    RemoteConfigLoader() = default;
    void destroy() override;

private:
    void tryLoadRemoteConfig();
    void handleReply(const std::string& url, std::string& document);
    bool isForbidden() const;
    bool hasHostAnswered() const;
    void handleFail();
    void testInternet();
    void handleInternetFound();
    void handleNoInternet();
    void send(const std::string& url, int idleTimeoutMilliseconds, services::SmartURLLoader::CompleteCallback complete,
        services::SmartURLLoader::FailCallback fail);
    void finish(Handler handler);

    Handlers _handlers;
    std::string _url;
    int _tryCount = 0;
    bool _isInternetFound = false;
    std::shared_ptr<services::SmartURLLoader> _loader;
    platform::Timer _nextCycle;
};

} // namespace launcher
