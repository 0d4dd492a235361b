#pragma once

#include "game/connection/ClientCommand.h"
#include "game/connection/ConnectionConsts.h"
#include "game/connection/FrameReader.h"
#include "platform/TcpConnection.h"

#include <functional>

namespace game::connection {

struct ServerAddress {
    std::string host;
    int port = 0;
};

/// Opens and closes the connection to the game server, writes command frames and reads server frames. Lives as long as
/// the process; each `connect` begins a new connection.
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
};

} // namespace game::connection
