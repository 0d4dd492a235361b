#pragma once

#include "platform/TcpListener.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// One request that came to an `HttpServer`. It may be answered at once, later, badly or never; letting go of it
/// without an answer cuts the line.
class HttpExchange {
public:
    std::string method;
    std::string path;                           ///< Decoded, without the query: "/static/a b.png".
    std::map<std::string, std::string> fields;  ///< Of the query and of a posted form, decoded.
    std::map<std::string, std::string> headers; ///< Names in lower case.
    std::string body;

    explicit HttpExchange(std::weak_ptr<TcpConnection> connection) : _connection(std::move(connection)) {}
    ~HttpExchange();
    HttpExchange(const HttpExchange&) = delete;
    HttpExchange& operator=(const HttpExchange&) = delete;

    void answer(int status, std::string_view content, std::string_view type = "application/octet-stream");

    /// The same in pieces: a slow host, or one that breaks off.
    void begin(int status, size_t contentSize, std::string_view type = "application/octet-stream");
    void write(std::string_view part);
    void cut();

private:
    std::weak_ptr<TcpConnection> _connection;
    bool _isAnswered = false;
    size_t _left = 0;
};

/// A small web host for the sandbox and for tests. It runs on the loop like its clients, so that a clock turned by hand
/// drives both.
class HttpServer : public Object {
public:
    using Handler = Callback<void(const std::shared_ptr<HttpExchange>&)>;

    int port() const { return _listener->port(); }
    /// "http://127.0.0.1:port"
    std::string address() const;
    /// Those that there are, for good; new ones are fine.
    void silenceLines();

protected:
    /// Port 0 takes any free one.
    HttpServer(int port, Handler handler) : _port(port), _handler(std::move(handler)) {}
    void initInstance() override;
    void destroy() override;

private:
    class Visitor;

    int _port;
    Handler _handler;
    std::shared_ptr<TcpListener> _listener;
    std::vector<std::shared_ptr<Visitor>> _visitors;
};

} // namespace platform
