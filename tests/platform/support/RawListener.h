#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace tests {

/// A socket that takes a connection or lets it hang, as no server of ours would.
class RawListener {
public:
    explicit RawListener(int backlog) : _socket(socket(AF_INET, SOCK_STREAM, 0)) {
        _address.sin_family = AF_INET;
        _address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof _address;
        auto* raw = reinterpret_cast<sockaddr*>(&_address);
        if (bind(_socket, raw, size) != 0 || listen(_socket, backlog) != 0 || getsockname(_socket, raw, &size) != 0)
            throw std::runtime_error("no listening socket");
    }
    ~RawListener() { close(_socket); }

    int port() const { return ntohs(_address.sin_port); }
    int accept() const { return ::accept(_socket, nullptr, nullptr); }

private:
    int _socket;
    sockaddr_in _address{};
};

} // namespace tests
