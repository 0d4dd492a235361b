#pragma once

#include "platform/TcpConnection.h"

namespace corelib {

/// The connection to the game server: a TCP connection that writes its ends into the log. Its owner hears at most one
/// end for each `connect()`, and none after `dispose()`.
class SmartSocket : public platform::Object {
public:
    bool isConnected() const { return _connection && _connection->isConnected(); }
    /// Gives up the connection before, without a word.
    void connect(const std::string& host, int port, int timeoutMilliseconds = 10'000);
    /// False when the connection has failed; `failed` does not come then.
    bool write(std::string_view bytes) { return _connection && _connection->write(bytes); }
    std::string read() { return _connection ? _connection->read() : std::string(); }
    void close();

protected:
    explicit SmartSocket(platform::TcpHandlers handlers) : _handlers(std::move(handlers)) {}
    void destroy() override { close(); }

private:
    void handleClose();
    void handleError(const std::string& reason);

    platform::TcpHandlers _handlers;
    std::shared_ptr<platform::TcpConnection> _connection;
};

} // namespace corelib
