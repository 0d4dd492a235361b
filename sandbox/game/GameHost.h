#pragma once

#include "platform/TcpListener.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/line/LineQuality.h"

#include <vector>

namespace sandbox::game {

/// Lets clients of this machine reach a game server, on the present loop.
class GameHost : public platform::Object {
public:
    int port() const { return _listener->port(); }
    /// As a fault of the network does.
    void cutLines();
    /// Those that there are, for good, as when their clients have gone to other networks; new ones are fine.
    void silenceLines();
    /// What is sent from now on takes its time, and never overtakes what was sent before.
    void setLine(const LineQuality& quality, unsigned seed = 1) { _chances = LineChances(quality, seed); }
    /// Something was sent and has not come yet.
    bool isAnythingUnderWay() const;

protected:
    /// Port 0 takes any free one.
    explicit GameHost(GameServer& server, int port = 0) : _server(server), _wishedPort(port) {}
    void initInstance() override;
    void destroy() override;

private:
    class Client;

    void accept(const std::shared_ptr<platform::TcpConnection>& connection);
    void forget(const Client* client);

    GameServer& _server;
    int _wishedPort;
    std::shared_ptr<platform::TcpListener> _listener;
    std::vector<std::shared_ptr<Client>> _clients;
    LineChances _chances;
};

} // namespace sandbox::game
