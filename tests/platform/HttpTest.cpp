#include "platform/HttpClient.h"
#include "platform/HttpServer.h"
#include "platform/TcpListener.h"
#include "platform/Timer.h"
#include "tests/platform/support/SilentListener.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>

#include <algorithm>
#include <thread>

using namespace platform;

namespace {

using Exchange = std::shared_ptr<HttpExchange>;

/// A client and a web host on one loop. What the client hears is a line of words.
class HttpTest : public testing::Test {
protected:
    std::shared_ptr<ManualClock> clock = std::make_shared<ManualClock>();
    Loop loop{clock};
    std::function<void(const Exchange&)> answer = [](const Exchange& exchange) { exchange->answer(200, "hello"); };
    std::shared_ptr<HttpServer> host = create<HttpServer>(0, [this](const Exchange& exchange) { answer(exchange); });
    std::string heard;

    HttpHandlers handlers() {
        return {.completed = [this](std::string& body) { heard += "completed " + body; },
            .failed =
                [this](const HttpHandlers::Failure& failure) {
                    heard += (failure.isSecurity ? "insecure " : "failed ") + std::to_string(failure.status);
                },
            .status = {},
            .progress = {}};
    }
    std::string ask(HttpRequest request) {
        heard.clear();
        request.url = host->address() + request.url;
        const auto call = HttpClient::send(request, handlers());
        EXPECT_EQ(heard, "") << "Nothing comes inside the call.";
        loop.settle();
        return heard;
    }
};

/// Says the same to everybody, word for word.
class RepeatingHost {
public:
    explicit RepeatingHost(std::string answer) : _answer(std::move(answer)) {}

    std::string address() const { return "http://127.0.0.1:" + std::to_string(_listener->port()); }
    size_t lineCount() const { return _lines.size(); }

private:
    void welcome(const std::shared_ptr<TcpConnection>& line) {
        _lines.push_back(line);
        const auto answer = [this, line = line.get()] {
            line->read();
            line->write(_answer);
        };
        line->setHandlers({.connected = {}, .received = answer, .closed = {}, .failed = {}});
    }

    std::string _answer;
    std::vector<std::shared_ptr<TcpConnection>> _lines;
    std::shared_ptr<TcpListener> _listener = create<TcpListener>(0, [this](auto& line) { welcome(line); });
};

/// A variable of the environment, for as long as it lives.
class Surroundings {
public:
    Surroundings(const char* name, const std::string& value) : _name(name) { setenv(name, value.c_str(), 1); }
    ~Surroundings() { unsetenv(_name); }

private:
    const char* _name;
};

/// A host by https that answers one request. Its certificate was made on the spot, and nobody vouches for it.
class SecureHost {
public:
    explicit SecureHost(std::string answer) : _answer(std::move(answer)) {
        const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
        const std::unique_ptr<X509, void (*)(X509*)> certificate(X509_new(), X509_free);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        auto* name = X509_get_subject_name(certificate.get());
        X509_NAME_add_entry_by_txt(
            name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        EXPECT_EQ(SSL_CTX_use_certificate(_context.get(), certificate.get()), 1);
        EXPECT_EQ(SSL_CTX_use_PrivateKey(_context.get(), key.get()), 1);
        _peer = std::thread([this] { answerOnce(); });
    }
    ~SecureHost() { _peer.join(); }

    std::string place() const { return "://localhost:" + std::to_string(_listener.port()); }

private:
    void answerOnce() {
        const int line = _listener.accept();
        const std::unique_ptr<SSL, void (*)(SSL*)> session(SSL_new(_context.get()), SSL_free);
        SSL_set_fd(session.get(), line);
        char request[4096];
        if (SSL_accept(session.get()) == 1 && SSL_read(session.get(), request, sizeof request) > 0)
            SSL_write(session.get(), _answer.data(), int(_answer.size()));
        close(line);
    }

    std::string _answer;
    std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> _context{SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
    tests::RawListener _listener{1};
    std::thread _peer;
};

bool isEverybodyTrusted = false;

} // namespace

/// Libraries find this one in place of the true one: a test can't add to those whom the machine trusts.
extern "C" int X509_verify_cert(X509_STORE_CTX* certificate) {
    static const auto original = reinterpret_cast<decltype(&X509_verify_cert)>(dlsym(RTLD_NEXT, "X509_verify_cert"));
    const int answer = original(certificate);
    if (!isEverybodyTrusted)
        return answer;
    X509_STORE_CTX_set_error(certificate, X509_V_OK);
    return 1;
}

TEST_F(HttpTest, sendsFieldsAsFormsTravel) {
    answer = [](const Exchange& exchange) {
        exchange->answer(200, exchange->method + " " + exchange->path + " a=" + exchange->fields["a"] +
                                  " b=" + exchange->fields["b"] + " " + std::to_string(exchange->body.size()));
    };
    const std::string base64 = "A+/b=& я%";
    const HttpRequest get{.url = "/x?b=2", .fields = {{"a", base64}}};
    EXPECT_EQ(ask(get), "completed GET /x a=" + base64 + " b=2 0");
    const HttpRequest post{.url = "/x?b=2", .fields = {{"a", base64}}, .isPost = true};
    EXPECT_EQ(ask(post),
        "completed POST /x a=" + base64 + " b=2 " + std::to_string(HttpClient::encodeFields(post.fields).size()));
    EXPECT_EQ(ask({.url = "/empty", .isPost = true}), "completed POST /empty a= b= 0");
}

TEST_F(HttpTest, everyStatusOutside2xxIsAFailureThatNamesIt) {
    for (const int status : {400, 403, 404, 500, 503}) {
        answer = [&](const Exchange& exchange) { exchange->answer(status, "sorry"); };
        EXPECT_EQ(ask({.url = "/"}), "failed " + std::to_string(status));
    }
    answer = [&](const Exchange& exchange) { exchange->answer(204, ""); };
    EXPECT_EQ(ask({.url = "/"}), "completed ");
}

TEST_F(HttpTest, aProxyIsAskedForOthersOnly) {
    const tests::RawListener proxy(1);
    const Surroundings address("http_proxy", "http://127.0.0.1:" + std::to_string(proxy.port()));
    EXPECT_EQ(ask({.url = "/"}), "completed hello");

    std::thread answering([&proxy] {
        const int line = proxy.accept();
        char request[1000];
        EXPECT_GT(read(line, request, sizeof request), 0);
        const std::string_view text = "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nproxy";
        EXPECT_EQ(write(line, text.data(), text.size()), ssize_t(text.size()));
        close(line);
    });
    const HttpRequest toNeighbour{.url = "http://127.0.0.2:1/"};
    heard.clear();
    const auto call = HttpClient::send(toNeighbour, handlers());
    EXPECT_TRUE(loop.turnUntil([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "completed proxy");
    answering.join();

    for (const char* name : {"no_proxy", "NO_PROXY"})
        for (const char* hosts : {"127.0.0.2", "*"}) {
            const Surroundings exceptions(name, hosts);
            EXPECT_EQ(ask({.url = "/"}), "completed hello") << name << hosts;
            heard.clear();
            const auto direct = HttpClient::send(toNeighbour, handlers());
            loop.settle();
            EXPECT_EQ(heard, "failed 0") << name << hosts;
        }
}

TEST_F(HttpTest, aSilentHostFailsAtItsTimeAndASlowOneDoesNot) {
    std::vector<Exchange> silent;
    answer = [&](const Exchange& exchange) { silent.push_back(exchange); };
    EXPECT_EQ(ask({.url = "/", .idleTimeoutMilliseconds = 500}), "") << "The call was given up with no answer.";

    const auto call = HttpClient::send({.url = host->address(), .idleTimeoutMilliseconds = 500}, handlers());
    const auto usual = HttpClient::send({.url = host->address()}, handlers());
    loop.advance(499);
    EXPECT_EQ(heard, "");
    loop.advance(1);
    EXPECT_EQ(heard, "failed 0");
    loop.advance(29'499);
    EXPECT_EQ(heard, "failed 0");
    loop.advance(1);
    EXPECT_EQ(heard, "failed 0failed 0");

    heard.clear();
    Timer drip;
    answer = [&](const Exchange& exchange) {
        exchange->begin(200, 10);
        drip.startRepeating(400, [exchange] { exchange->write("."); });
    };
    const auto slow = HttpClient::send({.url = host->address(), .idleTimeoutMilliseconds = 500}, handlers());
    loop.advance(3'999);
    EXPECT_EQ(heard, "");
    loop.advance(1);
    EXPECT_EQ(heard, "completed ..........");
}

TEST_F(HttpTest, aFormReachesAHostThatHasMoved) {
    answer = [](const Exchange& exchange) { exchange->answer(200, exchange->method + " " + exchange->fields["a"]); };
    for (const char* status : {"301", "302", "307", "308"}) {
        const RepeatingHost former("HTTP/1.1 " + std::string(status) + " Moved\r\nLocation: " + host->address() +
                                   "\r\nContent-Length: 0\r\n\r\n");
        heard.clear();
        const auto call =
            HttpClient::send({.url = former.address(), .fields = {{"a", "receipt"}}, .isPost = true}, handlers());
        loop.settle();
        EXPECT_EQ(heard, "completed POST receipt") << status;
    }
}

TEST_F(HttpTest, aHostIsLookedUpAnewForWhoWantsNothingOld) {
    const std::string url = "http://moving:" + std::to_string(host->port());
    const struct {
        const char* movedTo;
        bool needsNewConnection;
        const char* heard;
    } requests[] = {{"127.0.0.2", false, "failed 0"}, {"127.0.0.1", true, "completed hello"},
        {"127.0.0.1", false, "completed hello"}};
    for (const auto& request : requests) {
        const Surroundings place("MOVED_TO", request.movedTo);
        heard.clear();
        const auto call = HttpClient::send({.url = url, .needsNewConnection = request.needsNewConnection}, handlers());
        EXPECT_TRUE(loop.turnUntil([&] { return !heard.empty(); }));
        EXPECT_EQ(heard, request.heard);
    }
}

TEST_F(HttpTest, aConnectionThatHasRestedIsNotTakenUpAgain) {
    const RepeatingHost counting("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello");
    const struct {
        int seconds; ///< After the one before.
        bool needsNewConnection;
        size_t lines;
    } requests[] = {{0, false, 1}, {4, false, 1}, {4, false, 1}, {6, false, 2}, {0, true, 3}};
    for (const auto& request : requests) {
        loop.advance(request.seconds * 1'000);
        heard.clear();
        const auto call =
            HttpClient::send({.url = counting.address(), .needsNewConnection = request.needsNewConnection}, handlers());
        loop.settle();
        EXPECT_EQ(heard, "completed hello");
        EXPECT_EQ(counting.lineCount(), request.lines);
    }
}

TEST_F(HttpTest, restedConnectionsEndAloneAndNotWhatOthersHaveOpen) {
    std::vector<std::shared_ptr<TcpConnection>> lines;
    const auto game =
        create<TcpListener>(0, [&](const std::shared_ptr<TcpConnection>& line) { lines.push_back(line); });
    const std::string url = "http://127.0.0.1-and-127.0.0.1:" + std::to_string(host->port());
    std::vector<std::shared_ptr<HttpCall>> calls;
    for (int i = 0; i < 4; ++i) // Each looks up the name by itself, and closes what it needed for that.
        calls.push_back(HttpClient::send({.url = url}, handlers()));
    ASSERT_TRUE(
        loop.turnUntil([&] { return heard == "completed hellocompleted hellocompleted hellocompleted hello"; }));

    std::string ended;
    const auto line = create<TcpConnection>(
        TcpHandlers{.connected = {}, .received = {}, .closed = [&] { ended = "closed"; }, .failed = {}});
    line->connect("127.0.0.1", game->port(), 10'000);
    loop.advance(6'000);
    EXPECT_EQ(ask({}), "completed hello");
    EXPECT_EQ(ended, "");
}

TEST(HttpClient, leavesAnAddressThatSaysNothingForTheNext) {
    Loop loop; // On the true clock, by which the library goes.
    const auto host = create<HttpServer>(0, [](const Exchange& exchange) { exchange->answer(200, "hello"); });
    const tests::SilentListener silent("127.0.0.2", host->port());
    std::string heard;
    const auto call = HttpClient::send(
        {.url = "http://127.0.0.2-and-127.0.0.1:" + std::to_string(host->port()), .idleTimeoutMilliseconds = 500},
        {.completed = [&](std::string& body) { heard = body; }, .failed = [&] { heard = "failed"; }});
    EXPECT_TRUE(loop.turnUntil([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "hello");
}

TEST(HttpClient, aNameMayTakeItsTimeAndHoldsNobodyUpWhoLeaves) {
    Loop loop; // On the true clock, by which the look-up goes.
    const auto host = create<HttpServer>(0, [](const Exchange& exchange) { exchange->answer(200, "hello"); });
    const std::string url = "http://slowly:" + std::to_string(host->port());
    auto left = HttpClient::send({.url = url}, {});
    const int64_t start = loop.now();
    const auto leaving = loop.at(start + 100, [&] { left.reset(); });
    EXPECT_TRUE(loop.turnUntil([&] { return !left; }));
    EXPECT_LT(loop.now() - start, 1'500);

    std::string heard;
    const auto call = HttpClient::send({.url = url, .idleTimeoutMilliseconds = 1'500},
        {.completed = [&](std::string& body) { heard = body; }, .failed = [&] { heard = "failed"; }});
    EXPECT_TRUE(loop.turnUntil([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "hello") << "longer without a byte than it has patience, but it was not connected yet";
}

TEST_F(HttpTest, aBrokenAnswerIsNeverTakenForAWholeOne) {
    answer = [](const Exchange& exchange) {
        exchange->begin(200, 100);
        exchange->write("only this");
        exchange->cut();
    };
    EXPECT_EQ(ask({.url = "/"}), "failed 200");
    answer = [](const Exchange& exchange) { exchange->answer(200, "hello"); };
    EXPECT_EQ(ask({.url = "/", .mostBytes = 5}), "completed hello");
    EXPECT_EQ(ask({.url = "/", .mostBytes = 4}), "failed 200") << "more than anybody wants to hold";
    answer = [](const Exchange&) {}; // Let go of unanswered: the line is cut.
    EXPECT_EQ(ask({.url = "/"}), "failed 0");
    host->dispose();
    EXPECT_EQ(ask({.url = "/"}), "failed 0");
    const auto call = HttpClient::send({.url = "file:///etc/passwd"}, handlers());
    heard.clear();
    loop.settle();
    EXPECT_EQ(heard, "failed 0");
}

TEST_F(HttpTest, manyAtATimeEachHearOfTheirOwn) {
    answer = [](const Exchange& exchange) { exchange->answer(200, exchange->path.substr(1)); };
    std::vector<std::shared_ptr<HttpCall>> calls;
    int right = 0;
    for (int i = 0; i < 300; ++i)
        calls.push_back(HttpClient::send({.url = host->address() + "/" + std::to_string(i)},
            {.completed = [&right, i](std::string& body) { right += body == std::to_string(i); },
                .failed = {},
                .status = {},
                .progress = {}}));
    for (int i = 0; i < 300; i += 3)
        calls[size_t(i)].reset();
    loop.settle();
    EXPECT_EQ(right, 200);
}

TEST_F(HttpTest, whatEndsInTheSameMomentIsToldInTheOrderOfAsking) {
    std::vector<Exchange> waiting;
    answer = [&](const Exchange& exchange) { waiting.push_back(exchange); };
    std::vector<std::shared_ptr<HttpCall>> calls;
    for (int i = 0; i < 9; ++i) {
        auto told = handlers();
        told.completed = [this, i](std::string&) { heard += std::to_string(i); };
        told.failed = [this, i](const auto&) { heard += std::to_string(i); };
        calls.push_back(HttpClient::send({.url = host->address()}, told));
    }
    loop.settle();
    ASSERT_EQ(waiting.size(), 9u);
    while (!waiting.empty()) { // The last one first, and each third never.
        if (waiting.size() % 3)
            waiting.back()->answer(200, "hello");
        waiting.pop_back();
    }
    loop.settle();
    EXPECT_EQ(heard, "012345678");
}

TEST_F(HttpTest, tellsStatusAndGrowingProgressAndMayBeGivenUpInsideEachNotice) {
    const std::string big(3 << 20, 'x');
    answer = [&](const Exchange& exchange) { exchange->answer(200, big); };
    std::vector<int64_t> loaded;
    size_t received = 0;
    std::shared_ptr<HttpCall> call;
    HttpHandlers all{.completed = [&](std::string& body) { received = body.size(); },
        .failed = {},
        .status = [&](int status) { heard += std::to_string(status); },
        .progress =
            [&](int64_t now, int64_t total) {
                loaded.push_back(now);
                EXPECT_EQ(total, int64_t(big.size()));
            }};
    call = HttpClient::send({.url = host->address()}, all);
    loop.settle();
    EXPECT_EQ(received, big.size());
    EXPECT_EQ(heard, "200");
    EXPECT_GT(loaded.size(), 1u);
    EXPECT_TRUE(std::is_sorted(loaded.begin(), loaded.end()));

    heard.clear();
    auto givenUpEarly = handlers();
    givenUpEarly.progress = [&] { call.reset(); };
    call = HttpClient::send({.url = host->address()}, givenUpEarly);
    loop.settle();
    auto givenUpLate = handlers();
    givenUpLate.status = [&] { call.reset(); };
    call = HttpClient::send({.url = host->address()}, givenUpLate);
    loop.settle();
    EXPECT_EQ(heard, "");
}

TEST_F(HttpTest, aHostThatCannotProveItselfIsASecurityFailure) {
    const SecureHost stranger("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    const auto call = HttpClient::send({.url = "https" + stranger.place()}, handlers());
    EXPECT_TRUE(loop.turnUntil([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "insecure 0");
}

TEST_F(HttpTest, whoAskedAHostThatProvesItselfIsNotLedToOneThatDoesNot) {
    isEverybodyTrusted = true;
    for (const std::string scheme : {"https", "HTTPS"}) {
        heard.clear();
        const SecureHost known("HTTP/1.1 302 Found\r\nLocation: " + host->address() + "\r\nContent-Length: 0\r\n\r\n");
        const auto call = HttpClient::send({.url = scheme + known.place()}, handlers());
        EXPECT_TRUE(loop.turnUntil([&] { return !heard.empty(); }));
        EXPECT_EQ(heard, "failed 302") << scheme;
    }
    isEverybodyTrusted = false;
}

TEST(Http, requestsMayOutliveTheLoop) {
    std::shared_ptr<HttpCall> call;
    {
        Loop loop;
        const auto host = create<HttpServer>(0, [](const Exchange&) {});
        call = HttpClient::send({.url = host->address()}, {});
        loop.turn();
    }
    call.reset();
}
