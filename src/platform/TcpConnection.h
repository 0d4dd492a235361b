#pragma once

#include "platform/Loop.h"
#include "platform/Timer.h"

#include <string>
#include <string_view>

namespace platform {

/// Who hears of a connection. At most one of `closed` and `failed` comes, and nothing after it or after our own
/// `close()`.
struct TcpHandlers {
    Callback<void()> connected;
    Callback<void()> received; ///< There is something to `read()`.
    Callback<void()> closed;   ///< By the other side.
    Callback<void(const std::string& reason)> failed;
};

/// One TCP connection, from `connect()` to its end; a new one is made for the next.
class TcpConnection : public Object {
public:
    virtual void connect(const std::string& host, int port, int timeoutMilliseconds);
    virtual bool isConnected() const { return _state == State::CONNECTED; }

    /// Sends at once what the system takes and the rest when it can. False when the connection has failed: the caller
    /// is the first to know, and `failed` does not come.
    virtual bool write(std::string_view bytes);
    /// All that has come and was not read yet.
    virtual std::string read() { return std::exchange(_received, {}); }
    virtual void close();

protected:
    explicit TcpConnection(TcpHandlers handlers) : _handlers(std::move(handlers)) {}
    void destroy() override { close(); }

private:
    enum class State { NEW, RESOLVING, CONNECTING, CONNECTED, ENDED };

    void tryNextAddress();
    void handleReady(Loop::Ready ready);
    void receive();
    bool sendPending();
    void watch();
    void fail(const std::string& reason);

    TcpHandlers _handlers;
    State _state = State::NEW;
    std::vector<std::string> _addresses; ///< Raw socket addresses still to be tried.
    int _socket = -1;
    std::string _received;
    std::string _pending;
    bool _isWatchingWrites = false;
    std::string _lastError;
    Timer _timeout;
    Loop::Registration _resolving;
    Loop::Registration _watch;
};

} // namespace platform
