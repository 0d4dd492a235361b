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

// No outgoing connection is given one of these ports.
constexpr int FIRST_FREE_PORT = 16'384, BLOCKS = 256, BLOCK_PORTS = 64;

/// -1, and the reason in `errno`.
int refuse(int socket) {
    const int reason = errno;
    close(socket);
    errno = reason;
    return -1;
}

int bindTo(int port, bool isReused) {
    const int made = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int reuse = isReused;
    setsockopt(made, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(uint16_t(port));
    return bind(made, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 ? made : refuse(made);
}

int listenAt(int port) {
    const int made = bindTo(port, true); // A restarted server takes its port again at once.
    return made < 0 || listen(made, SOMAXCONN) == 0 ? made : refuse(made);
}

/// Of the ports that this program has for itself: a server that comes back finds its own free. The first port of the
/// block is bound, and never listened to, for as long as the program runs.
int firstPortOfOurs() {
    static const int port = [] {
        std::random_device chance; // Not that of the tests, which several programs share.
        for (int tries = 0; tries < 1'000; ++tries)
            if (const int first = FIRST_FREE_PORT + int(chance() % BLOCKS) * BLOCK_PORTS; bindTo(first, false) >= 0)
                return first;
        throw Error("No port is free");
    }();
    return port;
}

} // namespace

void TcpListener::initInstance() {
    if (_port != 0) {
        _socket = listenAt(_port);
    } else {
        static int place = 0;
        for (int tries = 1; _socket < 0 && tries < BLOCK_PORTS; ++tries) {
            place = place % (BLOCK_PORTS - 1) + 1;
            _port = firstPortOfOurs() + place;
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
