#pragma once

#include "game/core/InputLock.h"
#include "platform/Callback.h"

#include <string>

namespace game::core {

/// The root of all that the game shows, as those below it know it.
class IGame {
public:
    virtual ~IGame() = default;

    /// Builds what every screen stands on; several frames long. Once done, it is done for the life of the process.
    virtual void init(platform::Callback<void()> completeHandler) = 0;
    virtual bool inited() const = 0;
    /// Opens the first screen of a session.
    virtual void start() = 0;
    virtual bool isReadyToShow() const = 0;
    /// Calls once, when the first screen is whole.
    virtual void whenReadyToShow(platform::Callback<void()> handler) = 0;

    virtual InputLocks& inputLocks() = 0;
};

/// Windows that may have to open whatever else goes on.
class IGameWindows {
public:
    virtual ~IGameWindows() = default;

    /// Over everything, not closable by the player.
    virtual void showFatalError(const std::string& text) = 0;
    virtual void hideFatalError() = 0;
    /// Tells of an error that was reported.
    virtual void showError(const std::string& title) = 0;
    /// The server takes no more commands.
    virtual void showServerSoftStop() = 0;
    virtual void showNotEnoughResource(int resourceId) = 0;
};

} // namespace game::core
