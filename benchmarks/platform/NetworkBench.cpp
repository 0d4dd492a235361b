// Sockets and web requests over loopback, each time beside the bare library doing the same. The other side runs on a
// thread and a loop of its own.

#include "platform/HttpClient.h"
#include "platform/HttpServer.h"

#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <curl/curl.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>
#include <thread>

using namespace platform;

namespace {

constexpr int ANSWERS = 1000;
constexpr size_t MANY_BYTES = 100 << 20;

/// Runs something on a loop of another thread until the end of its scope.
class OtherSide {
public:
    template <class Start>
    explicit OtherSide(Start start) {
        std::promise<int> port;
        _thread = std::thread([&port, start, this] {
            Loop loop;
            _loop = &loop;
            const auto kept = start();
            port.set_value(kept->port());
            loop.run();
            kept->dispose();
        });
        _port = port.get_future().get();
    }
    ~OtherSide() {
        _loop->stop();
        _thread.join();
    }
    int port() const { return _port; }

private:
    std::thread _thread;
    Loop* _loop = nullptr;
    int _port = 0;
};

OtherSide webHost() {
    return OtherSide([] {
        return create<HttpServer>(
            0, [](const std::shared_ptr<HttpExchange>& exchange) { exchange->answer(200, "a small answer"); });
    });
}

// So many requests, a few at a time as the client sends them.
void http(benchmark::State& state) {
    const auto host = webHost();
    const std::string url = "http://127.0.0.1:" + std::to_string(host.port());
    Loop loop;
    for (auto _ : state) {
        std::vector<std::shared_ptr<HttpCall>> calls(size_t(state.range(0)));
        int sent = 0;
        int answered = 0;
        std::function<void(size_t)> next = [&](size_t slot) {
            if (sent++ >= ANSWERS)
                return;
            HttpHandlers handlers;
            handlers.completed = [&, slot] {
                ++answered;
                next(slot);
            };
            handlers.failed = [&] {
                state.SkipWithError("a request failed");
                answered = ANSWERS;
            };
            calls[slot] = HttpClient::send({.url = url}, handlers);
        };
        for (size_t slot = 0; slot < calls.size(); ++slot)
            next(slot);
        while (answered < ANSWERS)
            loop.turn(1000);
    }
}
BENCHMARK(http)->Name("1000 web answers, at a time")->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond);

size_t ignoreBody(char*, size_t, size_t size, void*) {
    return size;
}

void httpBare(benchmark::State& state) {
    const auto host = webHost();
    const std::string url = "http://127.0.0.1:" + std::to_string(host.port());
    CURLM* multi = curl_multi_init();
    for (auto _ : state) {
        int sent = 0;
        int answered = 0;
        const auto next = [&] {
            if (sent++ >= ANSWERS)
                return;
            CURL* easy = curl_easy_init();
            curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
            curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &ignoreBody);
            curl_multi_add_handle(multi, easy);
        };
        for (int i = 0; i < state.range(0); ++i)
            next();
        while (answered < ANSWERS) {
            int running = 0;
            curl_multi_perform(multi, &running);
            int left = 0;
            bool hasEnded = false;
            while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
                CURL* easy = message->easy_handle;
                curl_multi_remove_handle(multi, easy);
                curl_easy_cleanup(easy);
                ++answered;
                hasEnded = true;
                next();
            }
            if (!hasEnded)
                curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
        }
    }
    curl_multi_cleanup(multi);
}
BENCHMARK(httpBare)
    ->Name("1000 web answers, at a time/bare curl")
    ->Arg(1)
    ->Arg(8)
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

/// Sends so much to whoever connects.
class Fountain {
public:
    Fountain() : _socket(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
        listen(_socket, 1);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        _thread = std::thread([this] {
            const std::string bytes(1 << 20, 'x');
            for (int line = accept(_socket, nullptr, nullptr); line >= 0; line = accept(_socket, nullptr, nullptr)) {
                for (size_t sent = 0; sent < MANY_BYTES;) {
                    const ssize_t count =
                        send(line, bytes.data(), std::min(bytes.size(), MANY_BYTES - sent), MSG_NOSIGNAL);
                    if (count <= 0)
                        break;
                    sent += size_t(count);
                }
                close(line);
            }
        });
    }
    ~Fountain() {
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        close(_socket);
    }

    int port = 0;

private:
    int _socket;
    std::thread _thread;
};

void tcp(benchmark::State& state) {
    const Fountain fountain;
    Loop loop;
    for (auto _ : state) {
        size_t received = 0;
        bool hasEnded = false;
        std::shared_ptr<TcpConnection> connection;
        connection = create<TcpConnection>(TcpHandlers{
            {}, [&] { received += connection->read().size(); }, [&] { hasEnded = true; }, [&] { hasEnded = true; }});
        connection->connect("127.0.0.1", fountain.port, 10'000);
        while (!hasEnded)
            loop.turn(1000);
        if (received != MANY_BYTES)
            state.SkipWithError("bytes were lost");
    }
    state.SetBytesProcessed(int64_t(MANY_BYTES) * state.iterations());
}
BENCHMARK(tcp)->Name("100 MB through a socket")->UseRealTime()->Unit(benchmark::kMillisecond);

void tcpBare(benchmark::State& state) {
    const Fountain fountain;
    std::string buffer(256 * 1024, '\0');
    for (auto _ : state) {
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(uint16_t(fountain.port));
        if (connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
            state.SkipWithError("no connection");
        while (recv(line, buffer.data(), buffer.size(), 0) > 0) {
        }
        close(line);
    }
    state.SetBytesProcessed(int64_t(MANY_BYTES) * state.iterations());
}
BENCHMARK(tcpBare)->Name("100 MB through a socket/bare recv")->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
