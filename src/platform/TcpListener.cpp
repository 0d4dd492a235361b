#include "platform/TcpListener.h"

#include "platform/Error.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <random>

namespace platform {

namespace {

// No outgoing connection is given one of these ports: a server that comes back finds its own free.
constexpr int FIRST_FREE_PORT = 16'384, FREE_PORTS = 16'384;

int listenAt(int port) {
    const int made = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(made, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes); // A restarted server takes its port again at once.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(uint16_t(port));
    if (bind(made, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 && listen(made, SOMAXCONN) == 0)
        return made;
    const int error = errno;
    close(made);
    errno = error;
    return -1;
}

} // namespace

void TcpListener::initInstance() {
    if (_port != 0) {
        _socket = listenAt(_port);
    } else {
        std::random_device chance; // Not that of the tests, which several programs share.
        for (int tries = 0; _socket < 0 && tries < 100; tries++) {
            _port = FIRST_FREE_PORT + int(chance() % FREE_PORTS);
            _socket = listenAt(_port);
        }
    }
    if (_socket < 0)
        throw Error("Can't listen on port " + std::to_string(_port) + ": " + std::strerror(errno));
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
