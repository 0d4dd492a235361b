#pragma once

#include "platform/Loop.h"
#include "platform/Timer.h"

#include <map>
#include <string>
#include <string_view>

namespace platform {

/// Who hears of a connection. At most one of `closed` and `failed` comes, and nothing after it or after our own
/// `close()`.
struct TcpHandlers {
    Callback<void()> connected = {};
    Callback<void()> received = {};                        ///< There is something to `read()`.
    Callback<void()> closed = {};                          ///< By the other side.
    Callback<void(const std::string& reason)> failed = {}; ///< Without it the failure goes to the guard.
};

/// One TCP connection, from `connect()` to its end; a new one is made for the next.
class TcpConnection : public Object {
public:
    virtual void connect(const std::string& host, int port, int timeoutMilliseconds);
    virtual bool isConnected() const { return _isConnected; }

    /// Sends at once what the system takes and the rest when it can. False when there is no connection; one that turns
    /// out to be broken is told by `closed` or `failed` on a later turn, after all that it brought.
    virtual bool write(std::string_view bytes);
    /// All that has come and was not read yet.
    virtual std::string read() { return std::exchange(_received, {}); }
    virtual void close();
    /// Ends the connection as a fault would: the other side hears of an error, not of a close.
    void abort();
    /// As when a device has gone to another network: nothing comes through any more, and nobody hears of an end.
    void fallSilent();

    /// Replaces who hears of it; the one way to hear of a connection that a `TcpListener` handed over.
    void setHandlers(TcpHandlers handlers) { _handlers = std::move(handlers); }

protected:
    explicit TcpConnection(TcpHandlers handlers) : _handlers(std::move(handlers)) {}
    void destroy() override { close(); }

private:
    friend class TcpListener;

    void tryNextAddress();
    void handleAttempt(int socket);
    void endAttempts();
    /// Takes over a socket that is connected already.
    void adopt(int socket);
    void handleReady(Loop::Ready ready);
    void receive();
    size_t sendSome(std::string_view bytes);
    void sendPending();
    void watchWrites(bool isWatchingWrites);
    void watch();
    void fail(const std::string& reason);

    TcpHandlers _handlers;
    bool _isConnected = false;
    bool _isSilent = false;
    Timer _timeout;
    Loop::Registration _resolving;
    std::vector<std::string> _addresses;         ///< Raw socket addresses still to be tried.
    std::map<int, Loop::Registration> _attempts; ///< Sockets that nobody has answered yet, and who watches them.
    Loop::Registration _nextAttempt;
    std::string _lastError;
    int _socket = -1;
    std::string _received;
    std::string _pending; ///< Not taken by the system yet, from `_pendingStart` on.
    size_t _pendingStart = 0;
    bool _isWatchingWrites = false;
    Loop::Registration _watch;
};

} // namespace platform
