#pragma once

#include "game/connection/ClientCommandsQueue.h"
#include "game/connection/GrowingPause.h"
#include "game/connection/IConnectionOwner.h"
#include "game/connection/ProtoModuleEventsManager.h"
#include "game/connection/ServerFramesQueue.h"

#include <map>

namespace game::connection {

/// The client's only door to the game server.
///
/// Ordinary commands go out one after another, each when the one before is answered; urgent ones go at once. A lost
/// connection is made again by itself: the client logs in under its old session and sends again what was not answered.
/// One answer that is missing on a sound line is asked for again in the same way, and then ends the session.
/// Lives as long as the process; `closeConnection` ends what belongs to a session.
class ConnectionManager : public platform::Object {
public:
    /// Connects; the handler runs once, when the connection stands.
    void initConnection(platform::Callback<void()> completeHandler);
    /// Forgets the session and all commands, without calling anybody.
    void closeConnection();

    /// Given by the login; without one only `sendAuthCommand` goes out.
    const std::string& sessionId() const { return _sessionId; }
    void setSessionId(std::string sessionId);

    void pushCommand(std::shared_ptr<ClientCommand> command, bool isUrgent = false);
    /// Sends at once what will be pushed soon, each in its turn, and saves its sender the way there and back: whoever
    /// pushes an equal command gets that answer. Until then all that the server sent behind it waits as well, so
    /// everybody hears everything in the server's order, as if each had been asked in its turn.
    void askAhead(const std::shared_ptr<ClientCommand>& command);
    /// Nobody will push the rest of them.
    void stopAskingAhead() { _frames.stopWaiting(); }
    /// The server does not bear that: for a week each question waits for the answer to the one before, also after the
    /// next start. False when it was so already.
    bool askOneByOne();
    /// What is pushed by it asks how things stand, and goes out at once unless the server does not bear that. However
    /// many lines break before its answer, it is asked once on each.
    void refresh(const std::function<void()>& ask);
    /// Or are still to be asked for.
    bool areAnswersAwaited() const { return _commands.isAnswerAwaited() || _commands.hasNext(); }
    /// At once, outside the queue and before there is a session. Dropped when there is no connection: the next one
    /// begins with a login of its own.
    void sendAuthCommand(std::shared_ptr<ClientCommand> command);

    void addModuleAllEventsHandler(int moduleId, AllEventsCallback handler);
    void removeModuleAllEventHandler(int moduleId, const AllEventsCallback& handler);
    void addModuleEventHandler(int moduleId, int eventId, EventCallback handler);
    void removeModuleEventHandler(int moduleId, int eventId, const EventCallback& handler);

protected:
    ConnectionManager(IConnectionOwner& owner, SocketManager::Connector connector)
        : _owner(owner), _connector(std::move(connector)) {}
    void initInstance() override;
    void destroy() override;

private:
    ProtoModuleEventsManager& eventsOf(int moduleId);

    void connect();
    void handleSocketConnected();
    void processServerMessage(const ServerFrame& frame);
    void processFrame(const ServerFrame& frame);
    void processAnswer(const ServerFrame& frame);
    void processEvent(const ServerFrame& frame);
    void checkForMissingAnswer(int64_t pingSentAt);
    bool canSend() const { return _isLoggedIn && _socketManager->isConnected(); }

    void sendNext();
    void sendAll();
    void sendCommand(std::shared_ptr<ClientCommand> command);
    void schedulePing();
    void ping();
    void handleReturn();

    void handleConnectionLost(ConnectionError error);
    void countLineCutShort();
    void reconnect();
    void continueSession();
    void resume();

    IConnectionOwner& _owner;
    SocketManager::Connector _connector;
    std::shared_ptr<SocketManager> _socketManager;
    std::map<int, ProtoModuleEventsManager> _eventsManagersByModuleId;

    std::string _sessionId;
    bool _isLoggedIn = false;   ///< The session holds on this very connection.
    bool _isRefreshing = false; ///< What is pushed now asks how things stand.

    ClientCommandsQueue _commands;
    ServerFramesQueue _frames;
    platform::Timer _pingTimer;

    platform::Callback<void()> _socketConnectedHandler;
    platform::Timer _reconnectTimer;
    GrowingPause _reconnectPause;
    int _linesCutShort = 0; ///< In a row, also over several sessions.
};

} // namespace game::connection
