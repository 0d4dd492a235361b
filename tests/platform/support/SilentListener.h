#pragma once

#include "platform/TcpConnection.h"
#include "tests/platform/support/RawListener.h"

namespace tests {

/// Its one place is taken: whoever comes next is left waiting by the system, without a word.
class SilentListener : public RawListener {
public:
    explicit SilentListener(const std::string& address, int port = 0) : RawListener(0, address, port) {
        _first->connect(address, this->port(), 60'000);
        platform::Loop::current().settle();
    }

private:
    std::shared_ptr<platform::TcpConnection> _first =
        platform::create<platform::TcpConnection>(platform::TcpHandlers{});
};

} // namespace tests
