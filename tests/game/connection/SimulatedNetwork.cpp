#include "tests/game/connection/SimulatedNetwork.h"

namespace tests {

/// The client's end and, as a `Line`, the server's.
class SimulatedNetwork::Connection : public platform::TcpConnection, public sandbox::game::Line {
public:
    void connect(const std::string&, int, int timeoutMilliseconds) override {
        if (_network._isSilent)
            later(timeoutMilliseconds, [this] { failClient("connecting took too long"); });
        else
            later(_network._latency, [this] {
                if (_network._isRefusing) {
                    failClient("refused");
                    return;
                }
                _isConnected = true;
                _handlers.connected();
            });
    }
    bool isConnected() const override { return _isConnected; }

    bool write(std::string_view bytes) override {
        if (!_isConnected)
            return false;
        _toServer += bytes;
        schedule(_serverTimer, &Connection::deliverToServer);
        return true;
    }
    std::string read() override { return std::exchange(_received, {}); }
    void close() override {
        _isConnected = false;
        _timers.clear();
        _serverTimer.reset();
        _clientTimer.reset();
        _network._server->handleClosed(*this);
    }

    void send(std::string bytes) override {
        _toClient += bytes;
        schedule(_clientTimer, &Connection::deliverToClient);
    }

    /// False when there was nothing to cut.
    bool cut(size_t bytesToServer, size_t bytesToClient) {
        if (!_isConnected) {
            const bool isConnecting = !_timers.empty();
            if (isConnecting)
                failClient("unreachable");
            return isConnecting;
        }
        _toServer.resize(std::min(_toServer.size(), bytesToServer));
        const bool isClean = _network._random() % 2;
        deliverToServer();
        _toClient.resize(std::min(_toClient.size(), bytesToClient)); // After it has spoken: a line has no gaps.
        if (_isConnected)
            deliverToClient();
        if (!_isConnected)
            return true;
        const auto handlers = _handlers;
        close();
        if (isClean)
            handlers.closed();
        else
            handlers.failed("reset by peer");
        return true;
    }

protected:
    Connection(SimulatedNetwork& network, platform::TcpHandlers handlers)
        : TcpConnection({}), _network(network), _handlers(std::move(handlers)) {}

private:
    void later(int milliseconds, std::function<void()> function) {
        auto& loop = platform::Loop::current();
        _timers.push_back(loop.at(loop.now() + milliseconds, std::move(function)));
    }
    void schedule(platform::Loop::Registration& timer, void (Connection::*deliver)()) {
        auto& loop = platform::Loop::current();
        if (!timer && !_network._isSilent)
            timer = loop.at(loop.now() + _network._latency, [this, &timer, deliver] {
                timer.reset();
                (this->*deliver)();
            });
    }
    void deliverToServer() {
        const auto self = shared_from_this();
        // In any cut: the server must not rely on whole frames either.
        while (!_toServer.empty()) {
            const size_t size = 1 + _network._random() % _toServer.size();
            const std::string part = _toServer.substr(0, size);
            _toServer.erase(0, size);
            _network._server->handleBytes(*this, part);
        }
    }
    void deliverToClient() {
        const auto self = shared_from_this();
        while (!_toClient.empty() && _isConnected) {
            const size_t size = 1 + _network._random() % _toClient.size();
            _received += _toClient.substr(0, size);
            _toClient.erase(0, size);
            _handlers.received();
        }
    }
    void failClient(const std::string& reason) {
        const auto handlers = _handlers;
        close();
        handlers.failed(reason);
    }

    SimulatedNetwork& _network;
    platform::TcpHandlers _handlers;
    bool _isConnected = false;
    std::string _toServer;
    std::string _toClient;
    std::string _received;
    std::vector<platform::Loop::Registration> _timers;
    platform::Loop::Registration _serverTimer;
    platform::Loop::Registration _clientTimer;
};

std::shared_ptr<platform::TcpConnection> SimulatedNetwork::makeConnection(platform::TcpHandlers handlers) {
    const auto connection = platform::create<Connection>(*this, std::move(handlers));
    _connection = connection;
    return connection;
}

bool SimulatedNetwork::cut(size_t bytesToServer, size_t bytesToClient) {
    const auto connection = _connection.lock();
    return connection && connection->cut(bytesToServer, bytesToClient);
}

} // namespace tests
