#include "platform/TcpListener.h"

#include "platform/Error.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

namespace platform {

void TcpListener::initInstance() {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(uint16_t(_port));
    auto* raw = reinterpret_cast<sockaddr*>(&address);

    _socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes); // A restarted server takes its port again at once.
    if (bind(_socket, raw, size) != 0 || listen(_socket, SOMAXCONN) != 0 || getsockname(_socket, raw, &size) != 0) {
        const std::string reason = std::strerror(errno);
        dispose();
        throw Error("Can't listen on port " + std::to_string(_port) + ": " + reason);
    }
    _port = ntohs(address.sin_port);
    _watch = Loop::current().watch(_socket, {.canRead = true}, [this](Loop::Ready) { accept(); });
}

void TcpListener::destroy() {
    _watch.reset();
    if (_socket >= 0)
        close(std::exchange(_socket, -1));
}

void TcpListener::accept() {
    const int taken = accept4(_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (taken < 0)
        return; // Gone again before its turn.
    const int yes = 1;
    setsockopt(taken, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    const auto connection = create<TcpConnection>(TcpHandlers{});
    connection->adopt(taken);
    _accepted(connection);
}

} // namespace platform
