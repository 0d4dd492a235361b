#include "platform/TcpConnection.h"

#include "platform/Workers.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <netdb.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace platform {

namespace {

using Addresses = std::vector<std::string>;

Addresses resolve(const std::string& host, int port) {
    addrinfo hints{};
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = AI_ADDRCONFIG;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0)
        return {};
    Addresses addresses;
    for (const auto* info = found; info; info = info->ai_next)
        addresses.emplace_back(reinterpret_cast<const char*>(info->ai_addr), info->ai_addrlen);
    freeaddrinfo(found);
    return addresses;
}

} // namespace

void TcpConnection::connect(const std::string& host, int port, int timeoutMilliseconds) {
    _state = State::RESOLVING;
    _timeout.start(timeoutMilliseconds, {this, [this] { fail("connecting took too long"); }});
    // Looking up a name may take seconds, and the system offers it only as a call that waits.
    _resolving = Workers::run<Addresses>([host, port] { return resolve(host, port); },
                                         [this, host](Addresses addresses) {
                                             _addresses = std::move(addresses);
                                             _lastError = "unknown host " + host;
                                             tryNextAddress();
                                         });
}

void TcpConnection::tryNextAddress() {
    _state = State::CONNECTING;
    while (!_addresses.empty()) {
        const std::string address = _addresses.front();
        _addresses.erase(_addresses.begin());
        _watch.reset();
        if (_socket >= 0)
            ::close(_socket);

        const auto* raw = reinterpret_cast<const sockaddr*>(address.data());
        _socket = socket(raw->sa_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        const int yes = 1;
        setsockopt(_socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes); // Moves are small and must not wait.
        if (::connect(_socket, raw, socklen_t(address.size())) == 0 || errno == EINPROGRESS) {
            _isWatchingWrites = true;
            watch();
            return;
        }
        _lastError = std::strerror(errno);
    }
    fail(_lastError);
}

void TcpConnection::handleReady(Loop::Ready ready) {
    const auto self = shared_from_this();
    if (_state == State::CONNECTING) {
        int error = 0;
        socklen_t size = sizeof error;
        getsockopt(_socket, SOL_SOCKET, SO_ERROR, &error, &size);
        if (error != 0) {
            _lastError = std::strerror(error);
            tryNextAddress();
            return;
        }
        _state = State::CONNECTED;
        _timeout.stop();
        _isWatchingWrites = false;
        watch();
        _handlers.connected();
        return;
    }
    if (ready.canWrite && _isWatchingWrites && !sendPending()) {
        fail(std::strerror(errno));
        return;
    }
    if (ready.canRead && _state == State::CONNECTED)
        receive();
}

void TcpConnection::receive() {
    // A bounded share a turn, so that a fast sender does not hold up the frame.
    constexpr size_t SHARE = 256 * 1024;
    const size_t before = _received.size();
    _received.resize(before + SHARE);
    const ssize_t count = recv(_socket, _received.data() + before, SHARE, 0);
    const int error = errno;
    _received.resize(before + size_t(std::max<ssize_t>(count, 0)));
    if (count > 0) {
        _handlers.received();
    } else if (count == 0) {
        const auto closed = _handlers.closed;
        close();
        closed();
    } else if (error != EAGAIN && error != EINTR) {
        fail(std::strerror(error));
    }
}

bool TcpConnection::write(std::string_view bytes) {
    if (_state != State::CONNECTED)
        return false;
    _pending += bytes;
    if (sendPending())
        return true;
    close();
    return false;
}

bool TcpConnection::sendPending() {
    while (!_pending.empty()) {
        const ssize_t count = send(_socket, _pending.data(), _pending.size(), MSG_NOSIGNAL);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0 && errno != EAGAIN)
            return false;
        if (count <= 0)
            break;
        _pending.erase(0, size_t(count));
    }
    if (_isWatchingWrites == _pending.empty()) {
        _isWatchingWrites = !_pending.empty();
        watch();
    }
    return true;
}

void TcpConnection::watch() {
    _watch.reset();
    _watch = Loop::current().watch(_socket, {.canRead = _state == State::CONNECTED, .canWrite = _isWatchingWrites},
                                   [this](Loop::Ready ready) { handleReady(ready); });
}

void TcpConnection::fail(const std::string& reason) {
    const auto failed = _handlers.failed;
    close();
    failed(reason);
}

void TcpConnection::close() {
    _state = State::ENDED;
    _timeout.stop();
    _resolving.reset();
    _watch.reset();
    if (_socket >= 0)
        ::close(std::exchange(_socket, -1));
}

} // namespace platform
