#include "platform/TcpConnection.h"

#include "platform/Guard.h"
#include "platform/Workers.h"

#include <netdb.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstring>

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
        },
        Workers::Kind::MAY_STALL);
}

void TcpConnection::adopt(int socket) {
    _state = State::CONNECTED;
    _socket = socket;
    watch();
}

void TcpConnection::tryNextAddress() {
    _state = State::CONNECTING;
    _resolving.reset();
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
            // Networks that carry one kind of addresses only may swallow what goes to the other, and say nothing.
            constexpr int PATIENCE_MILLISECONDS = 2'000;
            auto& loop = Loop::current();
            if (!_addresses.empty())
                _resolving = loop.at(loop.now() + PATIENCE_MILLISECONDS, [this] { tryNextAddress(); });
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
        _resolving.reset();
        watchWrites(false);
        _handlers.connected();
        return;
    }
    if (ready.canWrite && _isWatchingWrites)
        sendPending();
    if (ready.canRead && _state == State::CONNECTED)
        receive();
}

void TcpConnection::receive() {
    // A bounded share a turn, so that a fast sender does not hold up the frame.
    static std::array<char, 256 * 1024> share;
    const ssize_t count = recv(_socket, share.data(), share.size(), 0);
    if (count > 0) {
        _received.append(share.data(), size_t(count));
        _handlers.received();
    } else if (count == 0) {
        const auto closed = _handlers.closed;
        close();
        closed();
    } else if (errno != EAGAIN && errno != EINTR) {
        fail(std::strerror(errno));
    }
}

bool TcpConnection::write(std::string_view bytes) {
    if (_state != State::CONNECTED)
        return false;
    if (_pending.empty())
        bytes.remove_prefix(sendSome(bytes));
    _pending += bytes;
    watchWrites(!_pending.empty());
    return true;
}

size_t TcpConnection::sendSome(std::string_view bytes) {
    size_t sent = 0;
    while (sent < bytes.size()) {
        const ssize_t count = send(_socket, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
        if (count >= 0) {
            sent += size_t(count);
        } else if (errno == EAGAIN) {
            break;
        } else if (errno != EINTR) {
            // What the other side said before the end is still to be read, and behind it the reader finds the end. The
            // timer is for a line that can't be written and does not end either.
            constexpr int READING_MILLISECONDS = 100;
            _timeout.start(
                READING_MILLISECONDS, {this, [this, reason = std::string(std::strerror(errno))] { fail(reason); }});
            return bytes.size();
        }
    }
    return sent;
}

void TcpConnection::sendPending() {
    _pendingStart += sendSome(std::string_view(_pending).substr(_pendingStart));
    if (_pendingStart == _pending.size()) {
        _pending.clear();
        _pendingStart = 0;
    }
    watchWrites(!_pending.empty());
}

void TcpConnection::watchWrites(bool isWatchingWrites) {
    if (std::exchange(_isWatchingWrites, isWatchingWrites) != isWatchingWrites)
        watch();
}

void TcpConnection::watch() {
    _watch.reset();
    _watch = Loop::current().watch(_socket, {.canRead = _state == State::CONNECTED, .canWrite = _isWatchingWrites},
        [this](Loop::Ready ready) { handleReady(ready); });
}

void TcpConnection::fail(const std::string& reason) {
    const auto failed = _handlers.failed;
    const std::string kept = reason; // It may lie in what the handler destroys.
    close();
    if (failed)
        failed(kept);
    else
        Guard::report(EscapedError{"ConnectionError", kept, ""});
}

void TcpConnection::abort() {
    const linger atOnce{.l_onoff = 1, .l_linger = 0};
    if (_socket >= 0)
        setsockopt(_socket, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
    close();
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
