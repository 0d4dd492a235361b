#include "sandbox/game/GameHost.h"

#include <algorithm>

namespace sandbox::game {

/// One client's connection, as the server sees it.
class GameHost::Client : public platform::Object, public Line {
public:
    void send(std::string bytes) override { _connection->write(bytes); }
    void close() override {
        _connection->close();
        platform::Loop::current().post([weak = weak_from_this()] { // The server is in the middle of something.
            if (const auto client = std::static_pointer_cast<Client>(weak.lock()); client && !client->isDisposed())
                client->handleEnded();
        });
    }
    void cut() { _connection->abort(); }

protected:
    Client(GameHost& host, std::shared_ptr<platform::TcpConnection> connection)
        : _host(host), _connection(std::move(connection)) {}

    void initInstance() override {
        _connection->setHandlers({.connected = {},
            .received = {this, &Client::handleReceived},
            .closed = {this, &Client::handleEnded},
            .failed = {this, &Client::handleEnded}});
    }
    void destroy() override { _connection->dispose(); }

private:
    void handleReceived() { _host._server.handleBytes(*this, _connection->read()); }
    void handleEnded() { _host.forget(this); }

    GameHost& _host;
    std::shared_ptr<platform::TcpConnection> _connection;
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
