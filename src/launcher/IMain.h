#pragma once

#include <functional>
#include <memory>

namespace launcher {

class IPlatformDataProvider;
class IPlatformLoader;

/// The game, as the launcher knows it: it begins here.
class IMain {
public:
    virtual ~IMain() = default;

    /// Once, when everything that it needs is on the device.
    virtual void init(IPlatformLoader& loader, std::shared_ptr<IPlatformDataProvider> dataProvider) = 0;
};

/// The program hands the launcher a way to make the game; an empty answer means that it could not be made.
using MainFactory = std::function<std::shared_ptr<IMain>()>;

} // namespace launcher
