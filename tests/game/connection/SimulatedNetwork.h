#pragma once

#include "platform/TcpConnection.h"
#include "sandbox/game/GameServer.h"

#include <functional>
#include <memory>
#include <random>

namespace tests {

/// A network between the client and an in-process game server, on the loop's clock: bytes travel for a while, lines are
/// cut at any byte, servers vanish. The same seed gives the same day.
class SimulatedNetwork {
public:
    using ServerFactory = std::function<std::unique_ptr<sandbox::game::GameServer>()>;

    SimulatedNetwork(ServerFactory makeServer, unsigned seed) : _makeServer(std::move(makeServer)), _random(seed) {
        restartServer();
    }
    ~SimulatedNetwork() { cut(); }

    sandbox::game::GameServer& server() { return *_server; }
    void restartServer() {
        cut();
        _server.reset(); // It writes its players down before the next one reads them.
        _server = _makeServer();
    }

    /// Of what is under way so many bytes still arrive, then the line is dead; an attempt to connect fails. False when
    /// the client had neither.
    bool cut(size_t bytesToServer = 0, size_t bytesToClient = 0);
    /// The line stands and carries nothing.
    void setSilent(bool isSilent) { _isSilent = isSilent; }
    void setRefusing(bool isRefusing) { _isRefusing = isRefusing; }
    void setLatency(int milliseconds) { _latency = milliseconds; }

    std::shared_ptr<platform::TcpConnection> makeConnection(platform::TcpHandlers handlers);

private:
    class Connection;

    ServerFactory _makeServer;
    std::unique_ptr<sandbox::game::GameServer> _server;
    std::mt19937 _random;
    std::weak_ptr<Connection> _connection;
    bool _isSilent = false;
    bool _isRefusing = false;
    int _latency = 20;
};

} // namespace tests
