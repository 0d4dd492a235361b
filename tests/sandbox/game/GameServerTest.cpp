#include "sandbox/game/GameServer.h"

#include "platform/Loop.h"
#include "proto/Codec.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/GameControl.h"
#include "sandbox/game/GameHost.h"
#include "sandbox/game/modules/Modules.h"

#include <gmock/gmock.h>

using namespace sandbox::game;
namespace auth = proto::auth;
namespace main = proto::main;

namespace {

constexpr int AUTH = auth::ModId::MODULE_ID;
constexpr int MAIN = main::ModId::MODULE_ID;

uint64_t numberAt(const std::string& bytes, size_t at, size_t size) {
    uint64_t number = 0;
    for (size_t i = size; i-- > 0;)
        number = number << 8 | uint8_t(bytes[at + i]);
    return number;
}

/// A client's end of a line, in bytes.
class Client : public Line {
public:
    struct Frame {
        uint64_t number; ///< Of the command; 0: an event.
        uint64_t timestamp;
        std::string content;
    };

    explicit Client(GameServer& server) : _server(server) {}
    void send(std::string bytes) override { received += bytes; }
    void close() override {
        isClosed = true;
        _server.handleClosed(*this);
    }

    void ask(uint64_t number, int moduleId, int commandId, const std::string& message = "") {
        _server.handleBytes(*this, ClientFrame{session, moduleId, uint32_t(number), commandId, message}.toBytes());
    }

    std::vector<Frame> takeFrames() {
        std::vector<Frame> frames;
        while (received.size() >= 16 && received.size() >= 16 + numberAt(received, 12, 4)) {
            const size_t size = numberAt(received, 12, 4);
            frames.push_back({numberAt(received, 0, 4), numberAt(received, 4, 8), received.substr(16, size)});
            received.erase(0, 16 + size);
        }
        return frames;
    }
    template <class Answer>
    Answer takeAnswer() {
        Answer answer;
        EXPECT_EQ(proto::Codec::decode(takeFrames().back().content, answer), "");
        return answer;
    }

    void login(uint64_t number) {
        auth::loginByDevice::Request request;
        request.set_key_string("key|1.0.0");
        ask(number, AUTH, auth::CommandIds::LOGIN_BY_DEVICE, proto::Codec::encode(request));
        session = takeAnswer<auth::LoginResponse>().session_id();
    }

    std::string session;
    std::string received;
    bool isClosed = false;

private:
    GameServer& _server;
};

class GameServerTest : public testing::Test {
protected:
    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    GameServer server{clock};
    Client client{server};

    void SetUp() override {
        server.createPlayer().deviceKey = "key";
        client.login(1);
    }
};

TEST_F(GameServerTest, aClientStartedAnewGetsNoAnswersOfTheOldOne) {
    client.ask(2, MAIN, main::CommandIds::GET_BALANCE);
    const size_t resources = size_t(client.takeAnswer<main::getBalance::Response>().balance_size());
    EXPECT_GT(resources, 0u);

    Client next{server}; // Its commands count from 1 again.
    next.login(1);
    EXPECT_NE(next.session, client.session);
    next.ask(2, MAIN, main::CommandIds::GET_USER_STATE);
    EXPECT_EQ(next.takeAnswer<main::getUserState::Response>().activity().activity(), 1u);
    EXPECT_EQ(client.takeFrames().back().content, std::string("\1\1", 2)) << "somebody else plays under this account";

    Client reconnected{server}; // The same client on another line: commands under way are answered, not repeated.
    reconnected.session = next.session;
    reconnected.login(3);
    EXPECT_EQ(reconnected.session, next.session);
}

TEST_F(GameServerTest, whatALateCommandCausedIsToldOnTheNextLine) {
    server.on<main::takeMedalReward>(
        [](Call& call, const auto&, auto&) { call.server.tell(call.player.id, main::ContentUnlockedEvent()); });
    server.misbehave<main::takeMedalReward>({.delayMilliseconds = 100});
    client.ask(2, MAIN, main::CommandIds::TAKE_MEDAL_REWARD);
    server.handleClosed(client);
    loop.advance(100);

    Client reconnected{server};
    reconnected.session = client.session;
    auth::loginByDevice::Request login;
    login.set_key_string("key|1.0.0");
    reconnected.ask(3, AUTH, auth::CommandIds::LOGIN_BY_DEVICE, proto::Codec::encode(login));
    const auto frames = reconnected.takeFrames();
    ASSERT_EQ(frames.size(), 2u);
    EXPECT_EQ(frames[0].content, "\xB\2") << "the event, before the answer to the login";
}

TEST_F(GameServerTest, commandsThatComeAgainAreAnsweredAndNotCarriedOut) {
    int count = 0;
    bool isAsking = false;
    server.on<main::takeMedalReward>([&](Call& call, const auto&, auto& answer) {
        call.isAsking = isAsking;
        answer.set_error_code(++count);
    });
    for (const auto& [number, asks, code] : {std::tuple(2, false, 1), {2, false, 1}, {3, true, 2}, {3, true, 3}}) {
        isAsking = asks;
        client.ask(uint64_t(number), MAIN, main::CommandIds::TAKE_MEDAL_REWARD);
        EXPECT_EQ(client.takeAnswer<proto::common::DefaultResponse>().error_code(), code)
            << "a question is about the present, also when its first answer was lost";
    }
}

TEST_F(GameServerTest, aLineThatClaimsTooMuchOrTooLittleIsClosed) {
    for (const uint32_t size : {666'001U, 0xFFFFFFFFU, 1U, 0U}) {
        std::string frame = ClientFrame{"", MAIN, 1, main::CommandIds::PING, ""}.toBytes();
        for (size_t i = 0; i < 4; ++i)
            frame[8 + i] = char(size >> 8 * i & 0xFF);
        Client other{server};
        server.handleBytes(other, frame);
        EXPECT_TRUE(other.isClosed) << size;
    }
    EXPECT_FALSE(client.isClosed);
}

TEST_F(GameServerTest, takesOrdersByHand) {
    const auto host = platform::create<GameHost>(server);
    const auto order = [&](const std::map<std::string, std::string>& fields) {
        GameControl::obey(server, *host, fields);
    };
    order({{"command", "1/13"}, {"code", "-2"}, {"times", "1"}});
    for (const int code : {-2, -1}) { // As ordered, then as ever.
        client.ask(uint64_t(10 - code), AUTH, auth::CommandIds::GET_USER_ID_BY_MERGE_KEY);
        EXPECT_EQ(client.takeAnswer<proto::common::DefaultResponse>().error_code(), code);
    }
    order({{"disconnect", "9"}});
    EXPECT_EQ(client.takeFrames().back().content, std::string("\1\0\x9\0", 4));
    order({{"dictionary", "new"}});
    EXPECT_EQ(client.takeFrames().back().content.substr(0, 2), "\xff\2");
    order({{"event", "2/255"}, {"times", "1"}});
    for (const size_t told : {0, 1}) {
        announceDictionaries(server);
        EXPECT_EQ(client.takeFrames().size(), told);
    }
    host->dispose();
}

TEST_F(GameServerTest, commandsGoWrongOnRequest) {
    int carriedOut = 0;
    server.on<main::takeMedalReward>([&](Call& call, const auto&, auto&) {
        ++carriedOut;
        call.server.tell(call.player.id, main::ContentUnlockedEvent());
    });
    using Trouble = GameServer::Trouble;
    const struct {
        const char* name;
        Trouble trouble;
        std::string told;
        int carriedOut = 1;
    } cases[] = {
        {"nothing", {}, "answer event "},
        {"refused", {.errorCode = -401}, "answer-401 ", 0},
        {"ignored", {.isIgnored = true}, "", 0},
        {"twice", {.isTwice = true}, "answer answer event "},
        {"late", {.delayMilliseconds = 500}, "later answer event "},
        {"old", {.isOld = true}, "old answer event "},
        {"events first", {.areEventsFirst = true}, "event answer "},
        {"fields twice", {.isRepeatingFields = true}, "unreadable event "},
        {"too long", {.isOversized = true}, "oversized event "},
        {"cut", {.cutAfter = 5}, "closed "},
    };
    uint64_t number = 10;
    uint64_t newest = 0;
    for (const auto& [name, trouble, told, timesCarriedOut] : cases) {
        server.misbehave<main::takeMedalReward>(trouble);
        carriedOut = 0;
        client.ask(++number, MAIN, main::CommandIds::TAKE_MEDAL_REWARD);
        std::string heard;
        if (client.received.empty()) {
            loop.advance(499);
            EXPECT_EQ(client.received, "") << name;
            loop.advance(1);
            heard += client.received.empty() ? "" : "later ";
        }
        for (const auto& frame : client.takeFrames()) {
            proto::common::DefaultResponse answer;
            heard += frame.timestamp > newest ? "" : "old ";
            newest = std::max(newest, frame.timestamp);
            if (frame.number == 0)
                heard += "event ";
            else if (frame.content.size() > 666'000)
                heard += "oversized ";
            else if (!proto::Codec::decode(frame.content, answer).empty())
                heard += "unreadable ";
            else
                heard += "answer" + (answer.error_code() ? std::to_string(answer.error_code()) : "") + " ";
        }
        heard += client.isClosed ? "closed " : "";
        EXPECT_EQ(heard, told) << name;
        EXPECT_EQ(carriedOut, timesCarriedOut) << name;
    }
}

} // namespace
