#include "platform/Guard.h"
#include "platform/TcpListener.h"
#include "tests/platform/support/SilentListener.h"

#include <dlfcn.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>
#include <thread>

using namespace platform;
using tests::RawListener;
using tests::SilentListener;

namespace {

/// A client and a server on one loop. What the client hears is a line of words.
class TcpConnectionTest : public testing::Test {
protected:
    std::shared_ptr<ManualClock> clock = std::make_shared<ManualClock>();
    Loop loop{clock};
    std::shared_ptr<TcpListener> listener = create<TcpListener>(0, [this](auto& connection) { accept(connection); });
    std::shared_ptr<TcpConnection> server;
    std::string atServer;
    std::string heard;
    std::shared_ptr<TcpConnection> client = makeClient();

    void accept(const std::shared_ptr<TcpConnection>& connection) {
        server = connection;
        server->setHandlers({
            .received = [this] { atServer += server->read(); },
            .failed = [] {},
        });
    }
    std::shared_ptr<TcpConnection> makeClient() {
        return create<TcpConnection>(TcpHandlers{
            .connected = [this] { heard += "connected "; },
            .received = [this] { heard += client->read() + " "; },
            .closed = [this] { heard += "closed "; },
            .failed = [this](const std::string& reason) { heard += "failed: " + reason + " "; },
        });
    }
    void connect() {
        client->connect("127.0.0.1", listener->port(), 10'000);
        EXPECT_EQ(heard, "") << "Nothing comes inside the call.";
        loop.settle();
        ASSERT_EQ(heard, "connected ");
        heard.clear();
    }
};

} // namespace

/// Libraries find this one in place of the true one: "127.0.0.2-and-127.0.0.1" is a host with both addresses, in this
/// order; "slowly" is found after two seconds, and "moving" has the address that the environment tells.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** found) {
    static const auto original = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    const std::string hosts = host ? host : "";
    if (hosts == "slowly") {
        std::this_thread::sleep_for(std::chrono::seconds(2));
        return original("127.0.0.1", port, hints, found);
    }
    if (hosts == "moving")
        return original(std::getenv("MOVED_TO"), port, hints, found);
    const std::string word = "-and-";
    const size_t end = hosts.find(word);
    if (end == std::string::npos)
        return original(host, port, hints, found);
    const int error = original(hosts.substr(0, end).c_str(), port, hints, found);
    return error ? error : getaddrinfo(hosts.substr(end + word.size()).c_str(), port, hints, &(*found)->ai_next);
}

TEST_F(TcpConnectionTest, carriesEveryByteBothWaysHoweverMuchItIs) {
    std::string bytes(20 << 20, '\0');
    for (size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = char(i * 2654435761u >> 13);
    connect();
    EXPECT_TRUE(client->write(bytes));
    EXPECT_TRUE(client->write("end"));
    EXPECT_TRUE(server->write(bytes));
    std::string atClient;
    client->setHandlers({.received = [&] { atClient += client->read(); }});
    loop.settle();
    EXPECT_TRUE(atServer == bytes + "end");
    EXPECT_TRUE(atClient == bytes);
}

TEST_F(TcpConnectionTest, tellsOneEndAndNothingAfterIt) {
    const struct {
        const char* name;
        std::function<void()> act;
        std::string heard;
    } cases[] = {
        {"closed after last words",
            [&] {
                server->write("bye");
                server->close();
            },
            "bye closed "},
        {"cut", [&] { server->abort(); }, "failed: Connection reset by peer "},
        {"closed by ourselves",
            [&] {
                server->write("late");
                client->close();
                server->abort();
            },
            ""},
        {"closed while we write",
            [&] {
                server->write("bye");
                server->close();
                EXPECT_TRUE(client->write("x"));
                EXPECT_TRUE(client->write("y"));
            },
            "bye closed "},
        {"cut while we write",
            [&] {
                server->abort();
                EXPECT_TRUE(client->write("x"));
            },
            "closed "},
    };
    for (const auto& test : cases) {
        heard.clear();
        client = makeClient();
        connect();
        test.act();
        loop.settle();
        EXPECT_EQ(heard, test.heard) << test.name;
        EXPECT_FALSE(client->isConnected()) << test.name;
        EXPECT_FALSE(client->write("more")) << test.name;
        loop.advance(20'000);
        EXPECT_EQ(heard, test.heard) << test.name;
    }
}

TEST_F(TcpConnectionTest, aHalfClosedLineIsClosed) {
    const RawListener raw(1);
    client->connect("127.0.0.1", raw.port(), 1000);
    loop.settle();
    const int peer = raw.accept();
    shutdown(peer, SHUT_WR);
    loop.settle();
    EXPECT_EQ(heard, "connected closed ");
    close(peer);
}

TEST_F(TcpConnectionTest, failsOnceWhenNobodyAnswersInTime) {
    const SilentListener silent("127.0.0.1");
    client->connect("127.0.0.1", silent.port(), 10'000);
    loop.advance(9'999);
    EXPECT_EQ(heard, "");
    loop.advance(1);
    EXPECT_EQ(heard, "failed: connecting took too long ");
    loop.advance(60'000);
    EXPECT_EQ(heard, "failed: connecting took too long ");
}

TEST_F(TcpConnectionTest, anAddressThatSaysNothingHoldsNobodyUp) {
    const int port = listener->port();
    const SilentListener silent("127.0.0.2", port);
    client->connect("127.0.0.2-and-127.0.0.1", port, 10'000);
    loop.advance(1'000);
    ASSERT_EQ(heard, "connected ");
    server->write("hello");
    loop.advance(60'000);
    EXPECT_EQ(heard, "connected hello ") << "nothing is left of the other attempt";
}

TEST_F(TcpConnectionTest, anAddressThatIsSlowMayStillAnswerWhileAnotherIsTried) {
    const SilentListener slow("127.0.0.2"), dead("127.0.0.3", slow.port());
    client->connect("127.0.0.2-and-127.0.0.3", slow.port(), 10'000);
    loop.advance(9'000);
    EXPECT_EQ(heard, "");
    close(slow.accept());
    EXPECT_TRUE(loop.turnUntil([&] { return !heard.empty(); })); // The system asks again after a second.
    EXPECT_EQ(heard, "connected ");
}

TEST_F(TcpConnectionTest, failsWhenRefusedOrUnknown) {
    const int port = listener->port();
    listener->dispose();
    client->connect("127.0.0.1", port, 10'000);
    loop.settle();
    EXPECT_EQ(heard, "failed: Connection refused ");

    heard.clear();
    client = makeClient();
    client->connect("no such host", port, 10'000);
    loop.settle();
    EXPECT_EQ(heard, "failed: unknown host no such host ");
}

TEST_F(TcpConnectionTest, takesAddressesOfTheNewerKindAsTheyStandInWebAddresses) {
    std::optional<RawListener> raw;
    try {
        raw.emplace(1, "::1");
    } catch (const std::runtime_error&) {
        GTEST_SKIP() << "This machine has none.";
    }
    client->connect("[::1]", raw->port(), 10'000);
    loop.settle();
    EXPECT_EQ(heard, "connected ");
}

TEST_F(TcpConnectionTest, aFailureThatNobodyHearsIsReported) {
    std::string reported;
    Guard::setReporter([&](const EscapedError& error) { reported = error.name + ": " + error.message; });
    connect();
    client->setHandlers({});
    server->abort();
    loop.settle();
    Guard::setReporter(nullptr);
    EXPECT_EQ(reported, "ConnectionError: Connection reset by peer");
}

TEST_F(TcpConnectionTest, mayBeClosedAndReleasedInsideItsOwnCalls) {
    connect();
    client->setHandlers({{},
        [&] {
            client->close();
            client = makeClient();
        },
        {}, {}});
    server->write("x");
    loop.settle();
    connect();
    client->setHandlers({{}, {}, [&] { client.reset(); }, {}});
    server->close();
    loop.settle();
    EXPECT_EQ(client, nullptr);
}
