#include "corelib/SmartSocket.h"

#include "corelib/Logger.h"
#include "platform/Error.h"

namespace corelib {

void SmartSocket::connect(const std::string& host, int port, int timeoutMilliseconds) {
    close();
    if (isDisposed())
        return;
    _connection = platform::create<platform::TcpConnection>(platform::TcpHandlers{
        .connected = _handlers.connected,
        .received = _handlers.received,
        .closed = {this, &SmartSocket::handleClose},
        .failed = {this, &SmartSocket::handleError},
    });
    _connection->connect(host, port, timeoutMilliseconds);
}

void SmartSocket::close() {
    if (const auto connection = std::exchange(_connection, nullptr))
        connection->dispose();
}

void SmartSocket::handleClose() {
    Logger::logWarning(this, "closeHandler()");
    _handlers.closed();
}

void SmartSocket::handleError(const std::string& reason) {
    Logger::logWarning(this, "errorHandler(), " + reason);
    // An error that nobody hears must not vanish.
    if (!_handlers.failed.isAlive())
        throw platform::Error("Socket: " + reason);
    _handlers.failed(reason);
}

} // namespace corelib
