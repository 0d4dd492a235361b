#include "platform/HttpServer.h"

#include <algorithm>
#include <charconv>

namespace platform {

namespace {

constexpr size_t MOST_HEAD_BYTES = 64 * 1024;
constexpr size_t MOST_BODY_BYTES = 64 * 1024 * 1024;

int hexDigit(char digit) {
    if (digit >= '0' && digit <= '9')
        return digit - '0';
    digit = char(digit | 0x20);
    return digit >= 'a' && digit <= 'f' ? digit - 'a' + 10 : -1;
}

std::string decode(std::string_view text, bool isForm) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool isEscape =
            text[i] == '%' && i + 2 < text.size() && hexDigit(text[i + 1]) >= 0 && hexDigit(text[i + 2]) >= 0;
        if (isEscape) {
            decoded += char(hexDigit(text[i + 1]) * 16 + hexDigit(text[i + 2]));
            i += 2;
        } else {
            decoded += isForm && text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

std::string_view takeUntil(std::string_view& text, std::string_view end) {
    const size_t at = std::min(text.find(end), text.size());
    const auto taken = text.substr(0, at);
    text.remove_prefix(std::min(at + end.size(), text.size()));
    return taken;
}

void addFields(std::map<std::string, std::string>& fields, std::string_view form) {
    while (!form.empty()) {
        auto pair = takeUntil(form, "&");
        const auto name = takeUntil(pair, "=");
        fields[decode(name, true)] = decode(pair, true);
    }
}

std::string inLowerCase(std::string_view text) {
    std::string lower(text);
    std::transform(
        lower.begin(), lower.end(), lower.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    return lower;
}

} // namespace

HttpExchange::~HttpExchange() {
    if (!_isAnswered || _left > 0)
        cut();
}

void HttpExchange::answer(int status, std::string_view content, std::string_view type) {
    begin(status, content.size(), type);
    write(content);
}

void HttpExchange::begin(int status, size_t contentSize, std::string_view type) {
    _isAnswered = true;
    _left = contentSize;
    std::string head = "HTTP/1.1 " + std::to_string(status) + (status < 400 ? " OK" : " Error");
    head += "\r\nContent-Type: ";
    head += type;
    head += "\r\nContent-Length: " + std::to_string(contentSize) + "\r\n\r\n";
    if (const auto connection = _connection.lock())
        connection->write(head);
}

void HttpExchange::write(std::string_view part) {
    _left -= std::min(_left, part.size());
    if (const auto connection = _connection.lock(); connection && method != "HEAD")
        connection->write(part);
}

void HttpExchange::cut() {
    if (const auto connection = _connection.lock())
        connection->close();
}

/// One connection of a client, over which requests come one after another.
class HttpServer::Visitor : public Object {
public:
    bool isThere() const { return _connection->isConnected(); }
    void silence() { _connection->fallSilent(); }

protected:
    Visitor(HttpServer& server, std::shared_ptr<TcpConnection> connection)
        : _server(server), _connection(std::move(connection)) {}
    void initInstance() override {
        _connection->setHandlers({{}, {this, &Visitor::read}, {this, &Visitor::leave}, {this, &Visitor::leave}});
    }
    void destroy() override { _connection->close(); }

private:
    void read() {
        _received += _connection->read();
        while (!isDisposed() && takeRequest()) {
        }
    }

    void leave() {
        const auto self = std::static_pointer_cast<Visitor>(shared_from_this());
        std::erase(_server._visitors, self);
        dispose();
    }

    bool takeRequest() {
        if (!_incoming) {
            const size_t headEnd = _received.find("\r\n\r\n");
            if (headEnd == std::string::npos) {
                if (_received.size() > MOST_HEAD_BYTES)
                    leave();
                return false;
            }
            _incoming = std::make_shared<HttpExchange>(_connection);
            _bodySize = 0;
            if (!readHead(*_incoming, std::string_view(_received).substr(0, headEnd), _bodySize)) {
                leave();
                return false;
            }
            _received.erase(0, headEnd + 4);
        }
        if (_received.size() < _bodySize)
            return false;
        const auto exchange = std::exchange(_incoming, nullptr);
        exchange->body = _received.substr(0, _bodySize);
        _received.erase(0, _bodySize);
        if (exchange->headers["content-type"].starts_with("application/x-www-form-urlencoded"))
            addFields(exchange->fields, exchange->body);
        _server._handler(exchange);
        return true;
    }

    static bool readHead(HttpExchange& exchange, std::string_view head, size_t& bodySize) {
        auto line = takeUntil(head, "\r\n");
        exchange.method = takeUntil(line, " ");
        auto target = takeUntil(line, " ");
        if (!line.starts_with("HTTP/1.") || !target.starts_with('/'))
            return false;
        exchange.path = decode(takeUntil(target, "?"), false);
        addFields(exchange.fields, target);
        while (!head.empty()) {
            line = takeUntil(head, "\r\n");
            const auto name = takeUntil(line, ":");
            line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
            exchange.headers[inLowerCase(name)] = line;
        }
        const auto size = exchange.headers.find("content-length");
        if (size == exchange.headers.end())
            return !exchange.headers.contains("transfer-encoding");
        const auto [end, error] =
            std::from_chars(size->second.data(), size->second.data() + size->second.size(), bodySize);
        return error == std::errc() && end == size->second.data() + size->second.size() && bodySize <= MOST_BODY_BYTES;
    }

    HttpServer& _server;
    std::shared_ptr<TcpConnection> _connection;
    std::string _received;
    std::shared_ptr<HttpExchange> _incoming; ///< Its body is still on the way.
    size_t _bodySize = 0;
};

void HttpServer::initInstance() {
    const auto welcome = [this](const std::shared_ptr<TcpConnection>& connection) {
        std::erase_if(_visitors, [](const auto& visitor) { return !visitor->isThere(); });
        _visitors.push_back(create<Visitor>(*this, connection));
    };
    _listener = create<TcpListener>(_port, TcpListener::Acceptor(this, welcome));
}

void HttpServer::destroy() {
    _listener->dispose();
    for (const auto& visitor : std::exchange(_visitors, {}))
        visitor->dispose();
}

void HttpServer::silenceLines() {
    for (const auto& visitor : _visitors)
        visitor->silence();
}

std::string HttpServer::address() const {
    return "http://127.0.0.1:" + std::to_string(port());
}

} // namespace platform
