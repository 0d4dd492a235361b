#pragma once

#include "services/SmartURLLoader.h"

namespace launcher {

/// Asks the web host how long the servers stay closed.
class ServerStartupInfo : public platform::Object {
public:
    using HoursCallback = platform::Callback<void(int hoursToStartup)>;

    /// Nobody is called when no start is announced.
    void requestTimeToStartup(HoursCallback callback);

protected:
    ServerStartupInfo() = default;
    void destroy() override;

private:
    std::shared_ptr<services::SmartURLLoader> _loader;
};

} // namespace launcher
