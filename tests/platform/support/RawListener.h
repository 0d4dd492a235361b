#pragma once

#include <arpa/inet.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <memory>
#include <stdexcept>
#include <string>

namespace tests {

/// A socket that takes a connection or lets it hang, as no server of ours would.
class RawListener {
public:
    explicit RawListener(int backlog, const std::string& address = "127.0.0.1", int port = 0) {
        addrinfo hints{};
        hints.ai_flags = AI_NUMERICHOST;
        hints.ai_socktype = SOCK_STREAM;
        addrinfo* found = nullptr;
        if (getaddrinfo(address.c_str(), std::to_string(port).c_str(), &hints, &found) != 0)
            throw std::runtime_error("no address: " + address);
        const std::unique_ptr<addrinfo, void (*)(addrinfo*)> place(found, freeaddrinfo);
        _socket = socket(place->ai_family, SOCK_STREAM, 0);
        if (bind(_socket, place->ai_addr, place->ai_addrlen) != 0 || listen(_socket, backlog) != 0)
            throw std::runtime_error("no listening socket");
    }
    ~RawListener() { close(_socket); }

    int port() const {
        sockaddr_in6 address{}; // The older kind has its port at the same place.
        socklen_t size = sizeof address;
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        return ntohs(address.sin6_port);
    }
    int accept() const { return ::accept(_socket, nullptr, nullptr); }

private:
    int _socket;
};

} // namespace tests
