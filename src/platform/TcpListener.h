#pragma once

#include "platform/TcpConnection.h"

#include <memory>

namespace platform {

/// The other end of a `TcpConnection`, for the sandbox and for tests: takes connections from this machine alone.
class TcpListener : public Object {
public:
    using Acceptor = Callback<void(const std::shared_ptr<TcpConnection>&)>;

    int port() const { return _port; }

protected:
    /// Port 0 takes any free one. Who accepts a connection gives it its handlers and keeps it.
    TcpListener(int port, Acceptor accepted) : _port(port), _accepted(std::move(accepted)) {}
    void initInstance() override;
    void destroy() override;

private:
    void accept();

    int _port;
    Acceptor _accepted;
    int _socket = -1;
    Loop::Registration _watch;
};

} // namespace platform
