#pragma once

#include "game/connection/ConnectionManager.h"
#include "game/core/IGame.h"
#include "game/core/ISessionSteps.h"
#include "game/core/UserState.h"
#include "launcher/IPlatformLoader.h"
#include "launcher/provider/IPlatformDataProvider.h"

#include <memory>
#include <string>

namespace game::core {

/// Where all parts of the game find each other, and the order of a session: connect, dictionary, media, login,
/// managers, first screen. Made once; sessions begin and end in it.
class Core {
public:
    struct Parts {
        IGame& game;
        IGameWindows& windows;
        ISessionSteps& steps;
        launcher::IPlatformLoader& platformLoader;
        std::shared_ptr<launcher::IPlatformDataProvider> platformDataProvider;
        /// Makes connections to the server; tests bring a simulated line.
        connection::SocketManager::Connector connector;
        /// Called once, when the player first sees the game.
        platform::Callback<void()> gameShown;
    };

    /// Begins the first session. A second call does nothing.
    static void init(const Parts& parts);
    /// Ends all, for tests.
    static void destroy();

    static bool exists();
    static IGame& game();
    static IGameWindows& windows();
    static launcher::IPlatformLoader& platformLoader();
    /// Null where the game runs on no platform.
    static launcher::IPlatformDataProvider* platformDataProvider();
    static connection::ConnectionManager& connection();
    static UserState& userState();
    static ISessionSteps& steps();

    /// The player has seen the game; before, only the loading screen can tell him anything.
    static bool isGameShown();

    /// Ends the session. What waits for an answer is forgotten.
    static void deinit(const std::string& reason);
    /// Ends it and begins another, on the next turn of the loop; in the background, with the next activation.
    static void reinit();
    /// Over the loading screen at first, over the game once it was seen.
    static void showFatalError(const std::string& text, bool needStartupInfo = true);
};

} // namespace game::core
