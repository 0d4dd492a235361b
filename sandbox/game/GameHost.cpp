#include "sandbox/game/GameHost.h"

#include <algorithm>

namespace sandbox::game {

/// One client's connection, as the server sees it.
class GameHost::Client : public platform::Object, public Line {
public:
    void send(std::string bytes) override {
        if (_host._chances.isNextLost()) {
            cut();
            endLater();
        } else {
            arrive([this, bytes = std::move(bytes)] { _connection->write(bytes); });
        }
    }
    void close() override {
        arrive([this] {
            _connection->close();
            endLater();
        });
    }
    bool isAnythingUnderWay() const { return !_underWay.empty(); }
    void cut() {
        _underWay.clear();
        _connection->abort();
    }
    void silence() { _connection->fallSilent(); }

protected:
    Client(GameHost& host, std::shared_ptr<platform::TcpConnection> connection)
        : _host(host), _connection(std::move(connection)) {}

    void initInstance() override {
        _connection->setHandlers({.connected = {},
            .received = {this, &Client::handleReceived},
            .closed = {this, &Client::handleEnded},
            .failed = {this, &Client::handleEnded}});
    }
    void destroy() override {
        _underWay.clear();
        _connection->dispose();
    }

private:
    /// Calls when the line has brought what is sent now, and all that was sent before.
    void arrive(std::function<void()> function) {
        auto& loop = platform::Loop::current();
        _lastArrival = std::max(_lastArrival, loop.now() + _host._chances.nextDelay());
        if (_underWay.empty() && _lastArrival <= loop.now()) {
            function();
            return;
        }
        _underWay.push_back(loop.at(_lastArrival, [this, function = std::move(function)] {
            _underWay.pop_front();
            function();
        }));
    }
    void endLater() {
        platform::Loop::current().post([weak = weak_from_this()] { // The server is in the middle of something.
            if (const auto client = std::static_pointer_cast<Client>(weak.lock()); client && !client->isDisposed())
                client->handleEnded();
        });
    }
    void handleReceived() { _host._server.handleBytes(*this, _connection->read()); }
    void handleEnded() { _host.forget(this); }

    GameHost& _host;
    std::shared_ptr<platform::TcpConnection> _connection;
    std::deque<platform::Loop::Registration> _underWay; ///< In the order of their arrival.
    int64_t _lastArrival = 0;
};

void GameHost::initInstance() {
    _listener =
        platform::create<platform::TcpListener>(_wishedPort, platform::TcpListener::Acceptor{this, &GameHost::accept});
}

void GameHost::destroy() {
    _listener->dispose();
    while (!_clients.empty())
        forget(_clients.back().get());
}

void GameHost::accept(const std::shared_ptr<platform::TcpConnection>& connection) {
    _clients.push_back(platform::create<Client>(*this, connection));
}

void GameHost::cutLines() {
    while (!_clients.empty()) {
        _clients.back()->cut();
        forget(_clients.back().get());
    }
}

void GameHost::silenceLines() {
    for (const auto& client : _clients)
        client->silence();
}

bool GameHost::isAnythingUnderWay() const {
    return std::ranges::any_of(_clients, [](const auto& client) { return client->isAnythingUnderWay(); });
}

void GameHost::forget(const Client* client) {
    const auto place = std::ranges::find(_clients, client, [](const auto& each) { return each.get(); });
    if (place == _clients.end())
        return;
    const auto gone = *place;
    _clients.erase(place);
    _server.handleClosed(*gone);
    gone->dispose();
}

} // namespace sandbox::game
