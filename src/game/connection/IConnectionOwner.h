#pragma once

#include "game/connection/SocketManager.h"
#include "platform/Callback.h"

#include <string_view>

namespace game::connection {

/// What the connection needs of the game session that it serves.
class IConnectionOwner {
public:
    virtual ~IConnectionOwner() = default;

    /// From the client configuration; read anew for each connection.
    virtual ServerAddress serverAddress() = 0;

    /// The player can do nothing without the server: input is held behind the waiting screen while this is true.
    virtual void setConnecting(bool isConnecting) = 0;
    /// The server may tell something at any moment, as in a duel: a silent line must be noticed soon.
    virtual bool isWaitingForServer() const = 0;
    /// An answer could not be read, or whoever got it failed over it.
    virtual void handleAnswerFailed() = 0;
    /// A text of the launcher, by its key, over everything.
    virtual void showConnectionError(std::string_view textKey, bool needStartupInfo) = 0;
    /// The session goes on: the interruption's message goes. Whoever waits for the server waits on.
    virtual void handleSessionContinued() = 0;

    /// Probes until the internet answers; "no internet" is shown meanwhile. A new request replaces the old one.
    virtual void waitForInternet(platform::Callback<void()> restored) = 0;
    virtual void stopWaitingForInternet() = 0;

    /// Logs in again under the old session, or begins a new one.
    virtual void login(platform::Callback<void()> succeeded) = 0;
    /// Ends the session and begins a new one, on the next turn of the loop.
    virtual void restartSession() = 0;
    virtual void reportError(std::string_view text) = 0;
};

} // namespace game::connection
