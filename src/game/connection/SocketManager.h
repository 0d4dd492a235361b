#pragma once

#include "game/connection/ClientCommand.h"
#include "game/connection/ConnectionConsts.h"
#include "game/connection/FrameReader.h"
#include "platform/TcpConnection.h"
#include "platform/Timer.h"

#include <functional>

namespace game::connection {

struct ServerAddress {
    std::string host;
    int port = 0;
};

/// Opens and closes the connection to the game server, writes command frames, reads server frames and notices when none
/// come any more. Lives as long as the process; each `connect` begins a new connection.
class SocketManager : public platform::Object {
public:
    /// Makes the connection; tests put a simulated line in its place.
    using Connector = std::function<std::shared_ptr<platform::TcpConnection>(platform::TcpHandlers)>;

    static constexpr int SOCKET_TIMEOUT = 10'000;

    struct Handlers {
        platform::Callback<void()> connected;
        platform::Callback<void(const ServerFrame&)> received;
        platform::Callback<void(ConnectionError)> failed;
    };
    void setHandlers(Handlers handlers) { _handlers = std::move(handlers); }

    bool isConnected() const { return _socket && _socket->isConnected(); }
    void connect(const ServerAddress& address);
    /// Reports nothing.
    void disconnect();
    /// An empty session id is that of a client which has not logged in.
    void sendCommand(const ClientCommand& command, const std::string& sessionId);

    /// When none comes by then the line is given up: a device that changes networks, or a server without power, closes
    /// no line.
    void expectFrame(int milliseconds);
    bool isFrameExpected() const { return _silenceTimer.isRunning(); }
    /// Fails as a silent one.
    void giveUp(std::string_view reason);
    int64_t lastSentAt() const { return _lastSentAt; }
    int64_t lastReceivedAt() const { return _lastReceivedAt; }

protected:
    explicit SocketManager(Connector connector) : _connector(std::move(connector)) {}
    void destroy() override { disconnect(); }

private:
    void handleConnected();
    void readFrames();
    void fail(ConnectionError error);

    Connector _connector;
    Handlers _handlers;
    std::shared_ptr<platform::TcpConnection> _socket;
    FrameReader _reader;
    platform::Timer _silenceTimer;
    int64_t _lastSentAt = 0;
    int64_t _lastReceivedAt = 0;
};

} // namespace game::connection
