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

/// Milliseconds until the next address of a host is tried beside a silent one.
constexpr int ADDRESS_PATIENCE = 500;

Addresses resolve(std::string host, int port) {
    addrinfo hints{};
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = AI_ADDRCONFIG;
    if (host.starts_with('[') && host.ends_with(']')) { // So web addresses name the newer kind: [::1].
        host = host.substr(1, host.size() - 2);
        hints.ai_flags = AI_NUMERICHOST;
    }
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

void TcpConnection::tryNextAddress() {
    while (!_addresses.empty()) {
        const std::string address = _addresses.front();
        _addresses.erase(_addresses.begin());
        const auto* raw = reinterpret_cast<const sockaddr*>(address.data());
        const int attempt = socket(raw->sa_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        const int yes = 1;
        setsockopt(attempt, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes); // Moves are small and must not wait.
        if (::connect(attempt, raw, socklen_t(address.size())) == 0 || errno == EINPROGRESS) {
            auto& loop = Loop::current();
            _attempts[attempt] =
                loop.watch(attempt, {.canWrite = true}, [this, attempt](Loop::Ready) { handleAttempt(attempt); });
            // Networks that carry one kind of addresses only may swallow what goes to the other, and say nothing. But
            // the line may just be slow: who was asked first may still answer.
            if (!_addresses.empty())
                _nextAttempt = loop.at(loop.now() + ADDRESS_PATIENCE, [this] { tryNextAddress(); });
            return;
        }
        _lastError = std::strerror(errno);
        ::close(attempt);
    }
    if (_attempts.empty())
        fail(_lastError);
}

void TcpConnection::handleAttempt(int socket) {
    const auto self = shared_from_this();
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size);
    _attempts.erase(socket);
    if (error != 0) {
        ::close(socket);
        _lastError = std::strerror(error);
        tryNextAddress();
        return;
    }
    endAttempts();
    _timeout.stop();
    adopt(socket);
    _handlers.connected();
}

void TcpConnection::endAttempts() {
    _nextAttempt.reset();
    for (auto& [socket, watch] : std::exchange(_attempts, {})) {
        watch.reset();
        ::close(socket);
    }
}

void TcpConnection::adopt(int socket) {
    _isConnected = true;
    _socket = socket;
    watch();
}

void TcpConnection::handleReady(Loop::Ready ready) {
    const auto self = shared_from_this();
    if (ready.canWrite && _isWatchingWrites)
        sendPending();
    if (ready.canRead && _isConnected)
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
    if (!_isConnected)
        return false;
    if (_isSilent)
        return true;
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
    _watch = Loop::current().watch(
        _socket, {.canRead = true, .canWrite = _isWatchingWrites}, [this](Loop::Ready ready) { handleReady(ready); });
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

void TcpConnection::fallSilent() {
    _isSilent = true;
    _watch.reset();
}

void TcpConnection::close() {
    _isConnected = false;
    _timeout.stop();
    _resolving.reset();
    endAttempts();
    _watch.reset();
    if (_socket >= 0)
        ::close(std::exchange(_socket, -1));
}

} // namespace platform
