#include "platform/HttpClient.h"

#include "platform/Error.h"
#include "platform/Guard.h"
#include "platform/Loop.h"
#include "platform/Workers.h"

#include <curl/curl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <map>
#include <optional>
#include <unordered_map>

namespace platform {

namespace {

constexpr int DEFAULT_IDLE_MILLISECONDS = 30'000;
// From far away a name, a line and a proof of who the host is take four ways there and back before the first byte.
constexpr int LEAST_CONNECTING_MILLISECONDS = 4'000;
/// What has rested for longer, a connection or where a host is, may belong to a network that is gone.
constexpr long MOST_RESTING_SECONDS = 5;
constexpr int64_t DEFAULT_MOST_BYTES = 32 << 20;

class Transfers;

/// Those that the environment names, and this machine always: no proxy can reach it for us.
std::string hostsWithoutProxy() {
    const char* named = std::getenv("no_proxy");
    if (!named)
        named = std::getenv("NO_PROXY");
    const std::string others = named ? named : "";
    return others == "*" ? others : "127.0.0.1,localhost," + others;
}

// Reading the bundle of all trusted certificates takes 20 ms of the thread for each host. Where the system also has
// them as files named by their hash, the one that is needed is found at once.
bool hasHashedCertificates(CURL* handle) {
    static const bool answer = [handle] {
        const char* folder = nullptr;
        if (curl_easy_getinfo(handle, CURLINFO_CAPATH, &folder) != CURLE_OK || !folder)
            return false;
        std::error_code error;
        for (const auto& entry : std::filesystem::directory_iterator(folder, error))
            if (entry.path().extension() == ".0")
                return true;
        return false;
    }();
    return answer;
}

class Transfer final : public HttpCall, public std::enable_shared_from_this<Transfer> {
public:
    Transfer(const std::shared_ptr<Transfers>& transfers, const HttpRequest& request, HttpHandlers handlers);
    ~Transfer() override;

    CURL* handle() const { return _handle; }
    void start();
    void end(CURLcode result); ///< Nothing more comes.
    void tellResult(CURLcode result);
    void tellProgress();

private:
    static size_t takeBody(char* bytes, size_t, size_t size, void* self);
    static int takeProgress(void* self, curl_off_t total, curl_off_t loaded, curl_off_t, curl_off_t sent);
    void watchIdleTime(Loop& loop);

    std::weak_ptr<Transfers> _transfers; ///< Gone with the loop.
    uint64_t _number = 0;                ///< In the order of asking.
    HttpHandlers _handlers;
    CURL* _handle = nullptr;
    curl_slist* _headers = nullptr;
    std::string _form;
    std::string _body;
    curl_off_t _connected = 0; ///< When it was, on the library's clock.
    curl_off_t _loaded = 0;
    curl_off_t _total = 0;
    curl_off_t _sent = 0;
    int _idleMilliseconds;
    int64_t _mostBytes;
    int64_t _lastActive = 0;
    Loop::Registration _idleTime;
};

// Connects curl's sockets and its one timer with the loop. Lives as long as the loop, and keeps connections for the
// next requests to the same host.
class Transfers {
public:
    explicit Transfers(Loop& loop) : _loop(loop) {
        static const auto isStarted = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
        // A line cut by the other side must not end the program.
        [[maybe_unused]] static const auto previous = std::signal(SIGPIPE, SIG_IGN);
        _multi = isStarted ? curl_multi_init() : nullptr;
        if (!_multi)
            throw Error("Web requests can't be started");
        curl_multi_setopt(_multi, CURLMOPT_SOCKETFUNCTION, &Transfers::watchSocket);
        curl_multi_setopt(_multi, CURLMOPT_SOCKETDATA, this);
        curl_multi_setopt(_multi, CURLMOPT_TIMERFUNCTION, &Transfers::setTimer);
        curl_multi_setopt(_multi, CURLMOPT_TIMERDATA, this);
    }
    ~Transfers() {
        for (const auto& [handle, transfer] : _running)
            curl_multi_remove_handle(_multi, handle);
        curl_multi_cleanup(_multi);
    }
    Transfers(const Transfers&) = delete;
    Transfers& operator=(const Transfers&) = delete;

    void add(Transfer& transfer) {
        endRestedConnections();
        _running.emplace(transfer.handle(), &transfer);
        curl_multi_add_handle(_multi, transfer.handle());
    }
    void remove(Transfer& transfer) {
        if (_running.erase(transfer.handle()))
            curl_multi_remove_handle(_multi, transfer.handle());
    }
    /// Of requests that end in the same moment the library names any first. Where the clock is turned by hand, they are
    /// told in the order of asking, when nothing else is left to do.
    void tell(const std::shared_ptr<Transfer>& transfer, uint64_t number, CURLcode result) {
        if (!dynamic_cast<const ManualClock*>(&_loop.clock())) {
            transfer->tellResult(result);
            return;
        }
        _ended[number] = {transfer, result};
        if (!_turnToTell)
            _turnToTell = Workers::run<bool>([] { return true; }, [this](bool) { tellEnded(); });
    }
    uint64_t takeNumber() { return ++_lastNumber; }
    void addProgress(std::weak_ptr<Transfer> transfer) { _progressed.push_back(std::move(transfer)); }
    Loop& loop() { return _loop; }
    static int rememberConnection(void* self, curl_socket_t socket, curlsocktype) {
        static_cast<Transfers*>(self)->_restingSince[socket].reset();
        return CURL_SOCKOPT_OK;
    }
    static int closeConnection(void* self, curl_socket_t socket) {
        static_cast<Transfers*>(self)->_restingSince.erase(socket);
        return close(socket);
    }

private:
    /// A phone that changes networks closes no connection, and who takes up an old one waits in vain. The library would
    /// go by a clock that stands still while the device sleeps.
    void endRestedConnections() {
        for (const auto& [socket, since] : _restingSince)
            if (since && _loop.now() - *since > MOST_RESTING_SECONDS * 1'000)
                shutdown(socket, SHUT_RDWR); // The library finds it dead, and makes another.
    }

    static int watchSocket(CURL*, curl_socket_t socket, int what, void* self, void*) {
        auto& transfers = *static_cast<Transfers*>(self);
        transfers._watches.erase(socket);
        // The library also waits so for names to be looked up, and closes those sockets without a word.
        const auto connection = transfers._restingSince.find(socket);
        if (connection != transfers._restingSince.end())
            connection->second = what == CURL_POLL_REMOVE ? std::optional(transfers._loop.now()) : std::nullopt;
        if (what != CURL_POLL_REMOVE)
            transfers._watches[socket] = transfers._loop.watch(socket,
                {.canRead = (what & CURL_POLL_IN) != 0, .canWrite = (what & CURL_POLL_OUT) != 0},
                [&transfers, socket](Loop::Ready ready) {
                    transfers.act(
                        socket, (ready.canRead ? CURL_CSELECT_IN : 0) | (ready.canWrite ? CURL_CSELECT_OUT : 0));
                });
        return 0;
    }

    static int setTimer(CURLM*, long milliseconds, void* self) {
        auto& transfers = *static_cast<Transfers*>(self);
        transfers._timer.reset();
        // One millisecond is how the library rounds up "at once"; a clock turned by hand would stand still before it.
        const long wait = milliseconds <= 1 ? 0 : milliseconds;
        if (milliseconds >= 0)
            transfers._timer = transfers._loop.at(transfers._loop.now() + wait, [&transfers] { transfers.runTimer(); });
        return 0;
    }

    void runTimer() {
        _timer.reset();
        act(CURL_SOCKET_TIMEOUT, 0);
        // The library has a clock of its own. Where ours was ahead it did nothing, and would not ask again.
        long left = -1;
        if (!_timer && curl_multi_timeout(_multi, &left) == CURLM_OK && left >= 0)
            setTimer(_multi, left, this);
    }

    void act(curl_socket_t socket, int flags) {
        int running = 0;
        curl_multi_socket_action(_multi, socket, flags, &running);
        // Handlers run out here, since they may give up any request and the library forbids that in its callbacks.
        for (const auto& progressed : std::exchange(_progressed, {}))
            if (const auto transfer = progressed.lock())
                transfer->tellProgress();
        int left = 0;
        while (const auto* message = curl_multi_info_read(_multi, &left)) {
            if (message->msg != CURLMSG_DONE)
                continue;
            const auto found = _running.find(message->easy_handle);
            if (found != _running.end())
                found->second->end(message->data.result);
        }
    }

    void tellEnded() {
        _turnToTell.reset();
        for (const auto& [number, end] : std::exchange(_ended, {}))
            if (const auto transfer = end.first.lock())
                transfer->tellResult(end.second);
    }

    Loop& _loop;
    CURLM* _multi = nullptr;
    std::unordered_map<CURL*, Transfer*> _running;
    std::vector<std::weak_ptr<Transfer>> _progressed;
    std::unordered_map<curl_socket_t, Loop::Registration> _watches;
    std::unordered_map<curl_socket_t, std::optional<int64_t>> _restingSince; ///< All connections; none: it is in use.
    Loop::Registration _timer;

    uint64_t _lastNumber = 0;
    std::map<uint64_t, std::pair<std::weak_ptr<Transfer>, CURLcode>> _ended;
    Loop::Registration _turnToTell;
};

namespace {

/// Names of files may hold blanks and letters that an address must not; what is escaped already stays.
std::string withLegalCharacters(const std::string& url) {
    std::string legal;
    for (const char c : url) {
        if (c > ' ' && c < '\x7F' && !std::strchr("\"<>\\^`{|}", c)) {
            legal += c;
            continue;
        }
        constexpr const char* DIGITS = "0123456789ABCDEF";
        legal += {'%', DIGITS[uint8_t(c) >> 4], DIGITS[uint8_t(c) & 15]};
    }
    return legal;
}

} // namespace

Transfer::Transfer(const std::shared_ptr<Transfers>& transfers, const HttpRequest& request, HttpHandlers handlers)
    : _transfers(transfers), _handlers(std::move(handlers)), _handle(curl_easy_init()),
      _idleMilliseconds(
          request.idleTimeoutMilliseconds > 0 ? request.idleTimeoutMilliseconds : DEFAULT_IDLE_MILLISECONDS),
      _mostBytes(request.mostBytes > 0 ? request.mostBytes : DEFAULT_MOST_BYTES) {
    _form = HttpClient::encodeFields(request.fields);
    std::string url = withLegalCharacters(request.url);
    if (!request.isPost && !_form.empty()) {
        if (!url.ends_with('?') && !url.ends_with('&'))
            url += url.find('?') == std::string::npos ? '?' : '&';
        url += _form;
    }
    curl_easy_setopt(_handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(_handle, CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
    curl_easy_setopt(_handle, CURLOPT_PROTOCOLS_STR, "http,https");
    // Who asked a host that proves who it is must not be led to one that does not.
    curl_easy_setopt(_handle, CURLOPT_REDIR_PROTOCOLS_STR, url.starts_with("http:") ? "http,https" : "https");
    curl_easy_setopt(_handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(_handle, CURLOPT_MAXREDIRS, 5L);
    // Otherwise a receipt would reach a host that has moved as a question without content.
    curl_easy_setopt(_handle, CURLOPT_POSTREDIR, long(CURL_REDIR_POST_301 | CURL_REDIR_POST_302));
    curl_easy_setopt(_handle, CURLOPT_NOSIGNAL, 1L);
    // Who gives up while a name is being looked up would wait for the end of that, and the whole loop with him.
    curl_easy_setopt(_handle, CURLOPT_QUICK_EXIT, 1L);
    // An address that says nothing has half of it where the host has another one.
    curl_easy_setopt(
        _handle, CURLOPT_CONNECTTIMEOUT_MS, long(std::max(_idleMilliseconds, LEAST_CONNECTING_MILLISECONDS)));
    if (hasHashedCertificates(_handle))
        curl_easy_setopt(_handle, CURLOPT_CAINFO, nullptr);
    curl_easy_setopt(_handle, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(_handle, CURLOPT_SOCKOPTFUNCTION, &Transfers::rememberConnection);
    curl_easy_setopt(_handle, CURLOPT_SOCKOPTDATA, transfers.get());
    curl_easy_setopt(_handle, CURLOPT_CLOSESOCKETFUNCTION, &Transfers::closeConnection);
    curl_easy_setopt(_handle, CURLOPT_CLOSESOCKETDATA, transfers.get());
    if (request.needsNewConnection)
        curl_easy_setopt(_handle, CURLOPT_FRESH_CONNECT, 1L);
    // A host may move, and another network may know another address. The library would go by the old one for a minute.
    curl_easy_setopt(_handle, CURLOPT_DNS_CACHE_TIMEOUT, request.needsNewConnection ? 0L : MOST_RESTING_SECONDS);
    if (request.isPost) {
        // On a connection of its own: when an old one dies, the library would send the form a second time by itself.
        curl_easy_setopt(_handle, CURLOPT_FRESH_CONNECT, 1L);
        curl_easy_setopt(_handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(_form.size()));
        curl_easy_setopt(_handle, CURLOPT_POSTFIELDS, _form.data());
        _headers = curl_slist_append(_headers, "Expect:"); // No round trip of its own before the body.
    }
    if (request.mustBeFresh)
        _headers = curl_slist_append(_headers, "Cache-Control: no-cache");
    curl_easy_setopt(_handle, CURLOPT_HTTPHEADER, _headers);
    curl_easy_setopt(_handle, CURLOPT_WRITEFUNCTION, &Transfer::takeBody);
    curl_easy_setopt(_handle, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(_handle, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(_handle, CURLOPT_XFERINFOFUNCTION, &Transfer::takeProgress);
    curl_easy_setopt(_handle, CURLOPT_XFERINFODATA, this);
}

void Transfer::start() {
    const auto transfers = _transfers.lock();
    _number = transfers->takeNumber();
    // Until it is connected, its patience ends later.
    _lastActive = transfers->loop().now() + std::max(0, LEAST_CONNECTING_MILLISECONDS - _idleMilliseconds);
    watchIdleTime(transfers->loop());
    transfers->add(*this);
}

Transfer::~Transfer() {
    if (const auto transfers = _transfers.lock())
        transfers->remove(*this);
    curl_easy_cleanup(_handle);
    curl_slist_free_all(_headers);
}

size_t Transfer::takeBody(char* bytes, size_t, size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    if (int64_t(transfer._body.size() + size) > transfer._mostBytes)
        return 0; // Ends the request.
    transfer._body.append(bytes, size);
    return size;
}

int Transfer::takeProgress(void* self, curl_off_t total, curl_off_t loaded, curl_off_t, curl_off_t sent) {
    auto& transfer = *static_cast<Transfer*>(self);
    const auto transfers = transfer._transfers.lock();
    curl_off_t connected = 0;
    curl_easy_getinfo(transfer._handle, CURLINFO_PRETRANSFER_TIME_T, &connected);
    if (!transfers || (connected == transfer._connected && loaded == transfer._loaded && sent == transfer._sent))
        return 0;
    transfer._lastActive = transfers->loop().now();
    transfer._connected = connected;
    transfer._sent = sent;
    if (std::exchange(transfer._loaded, loaded) != loaded && transfer._handlers.progress)
        transfers->addProgress(transfer.weak_from_this());
    transfer._total = total;
    return 0;
}

void Transfer::tellProgress() {
    Guard::run([this] { _handlers.progress(_loaded, _total); });
}

void Transfer::watchIdleTime(Loop& loop) {
    const int64_t look = loop.now() + std::max(1, _idleMilliseconds / 8);
    _idleTime = loop.at(std::min(look, _lastActive + _idleMilliseconds), [this, &loop] {
        if (_lastActive + _idleMilliseconds <= loop.now()) {
            end(CURLE_OPERATION_TIMEDOUT);
            return;
        }
        // The library knows when an address has had its time, but looks only when it is woken.
        curl_easy_pause(_handle, CURLPAUSE_ALL);
        curl_easy_pause(_handle, CURLPAUSE_CONT);
        watchIdleTime(loop);
    });
}

void Transfer::end(CURLcode result) {
    const auto transfers = _transfers.lock();
    transfers->remove(*this);
    _idleTime.reset();
    transfers->tell(shared_from_this(), _number, result);
}

/// Whoever calls holds it.
void Transfer::tellResult(CURLcode result) {
    long status = 0;
    curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
    if (status > 0)
        Guard::run([&] { _handlers.status(int(status)); });
    if (weak_from_this().use_count() == 1)
        return; // Given up by that very handler.
    if (result == CURLE_OK && status >= 200 && status < 300) {
        std::string body = std::move(_body);
        Guard::run([&] { _handlers.completed(body); });
        return;
    }
    const bool isSecurity = result == CURLE_PEER_FAILED_VERIFICATION || result == CURLE_SSL_CONNECT_ERROR;
    const std::string reason = result == CURLE_OK            ? "status " + std::to_string(status)
                               : result == CURLE_WRITE_ERROR ? "the answer is too large"
                                                             : curl_easy_strerror(result);
    Guard::run([&] { _handlers.failed({reason, int(status), isSecurity}); });
}

} // namespace

std::shared_ptr<HttpCall> HttpClient::send(const HttpRequest& request, HttpHandlers handlers) {
    auto transfer = std::make_shared<Transfer>(Loop::current().service<Transfers>(), request, std::move(handlers));
    transfer->start();
    return transfer;
}

std::string HttpClient::encodeFields(const std::vector<std::pair<std::string, std::string>>& fields) {
    std::string form;
    const auto append = [&form](const std::string& text) {
        const std::unique_ptr<char, void (*)(void*)> escaped(
            curl_easy_escape(nullptr, text.data(), int(text.size())), curl_free);
        form += escaped.get();
    };
    for (const auto& [name, value] : fields) {
        if (!form.empty())
            form += '&';
        append(name);
        form += '=';
        append(value);
    }
    return form;
}

} // namespace platform
