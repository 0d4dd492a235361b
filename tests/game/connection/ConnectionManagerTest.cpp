#include "game/connection/ConnectionManager.h"

#include "corelib/GameCookie.h"
#include "corelib/StageProvider.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "tests/game/connection/SimulatedNetwork.h"

#include <gtest/gtest.h>

#include <set>

using namespace game::connection;
using namespace tests;

namespace {

namespace auth = proto::auth;
namespace main = proto::main;

constexpr int MAIN = main::ModId::MODULE_ID;

/// The server of these tests: a medal is a unit of work that leaves a trace, and is told by an event.
struct Ledger {
    std::map<int, int> timesTaken;

    std::unique_ptr<sandbox::game::GameServer> makeServer() {
        auto server = std::make_unique<sandbox::game::GameServer>(clock);
        auto& player = server->createPlayer();
        player.deviceKey = "key";
        server->on<main::takeMedalReward>([this](auto& call, const auto& request, auto&) {
            ++timesTaken[request.medal_id()];
            main::MedalStateChangedEvent event;
            event.set_medal_id(request.medal_id());
            call.server.tell(call.player.id, event);
        });
        server->on<main::getStartUserInfo>([this](auto&, const auto&, auto& answer) {
            for (const auto& [medal, times] : timesTaken)
                answer.add_medals()->set_medal_id(medal);
        });
        return server;
    }

    std::shared_ptr<platform::ManualClock> clock;
};

/// A player's client in small: logs in, keeps the medals it hears of, begins anew when the session is gone.
class Client : public platform::Object, public IConnectionOwner {
public:
    std::shared_ptr<ConnectionManager> connection;
    std::set<int> medals;
    std::map<int, int> answers;
    std::set<int> waiting; ///< Commands without an answer in this session.
    int restarts = 0;
    int gaveUp = 0;
    bool isConnecting = false;
    bool isReady = false;
    bool isInDuel = false;
    int failedAnswers = 0;
    std::vector<std::string> errors;
    std::function<void()> refresh; ///< After each login.

    void take(int medal, bool isUrgent = false) {
        auto request = std::make_shared<main::takeMedalReward::Request>();
        request->set_medal_id(medal);
        auto command = std::make_shared<ClientCommand>(MAIN, main::CommandIds::TAKE_MEDAL_REWARD, request);
        command->setCallback<proto::common::DefaultResponse>(whileAlive([this, medal] {
            ++answers[medal];
            waiting.erase(medal);
        }));
        waiting.insert(medal);
        connection->pushCommand(command, isUrgent);
    }
    void start() {
        isReady = false;
        connection->initConnection(whileAlive([this] { login({this, &Client::loadMedals}); }));
    }

    ServerAddress serverAddress() override { return {"server", 1}; }
    void setConnecting(bool is) override { isConnecting = is; }
    void showConnectionError(std::string_view key, bool) override {
        errors.emplace_back(key);
        gaveUp += key == "app_server_not_available";
    }
    bool isWaitingForServer() const override { return isInDuel; }
    void handleAnswerFailed() override { ++failedAnswers; }
    void handleSessionContinued() override {}
    void waitForInternet(platform::Callback<void()> restored) override { _probe.start(5, restored); }
    void stopWaitingForInternet() override { _probe.stop(); }
    void login(platform::Callback<void()> succeeded) override {
        auto request = std::make_shared<auth::loginByDevice::Request>();
        request->set_key_string("key|1.0");
        auto command =
            std::make_shared<ClientCommand>(auth::ModId::MODULE_ID, auth::CommandIds::LOGIN_BY_DEVICE, request);
        command->setCallback<auth::LoginResponse>(whileAlive([=, this](Message& message, ClientCommand&) {
            auto& answer = dynamic_cast<auth::LoginResponse&>(message);
            if (answer.error_code() < 0) {
                restartSession();
                return;
            }
            connection->setSessionId(answer.session_id());
            succeeded();
            if (refresh)
                connection->refresh(refresh);
        }));
        connection->sendAuthCommand(command);
    }
    void restartSession() override {
        if (std::exchange(_isRestarting, true))
            return;
        platform::Loop::current().post([this, self = shared_from_this()] {
            _isRestarting = false;
            ++restarts;
            connection->closeConnection();
            waiting.clear(); // Their owners hear of the session's end.
            start();
        });
    }
    void reportError(std::string_view text) override { errors.emplace_back(text); }

protected:
    explicit Client(SimulatedNetwork& network) : _network(network) {}
    void initInstance() override {
        connection = platform::create<ConnectionManager>(
            *this, [this](platform::TcpHandlers handlers) { return _network.makeConnection(std::move(handlers)); });
        connection->addModuleEventHandler(MAIN, main::EventIds::MEDAL_STATE_CHANGED,
            {this, [this](const main::MedalStateChangedEvent& event) { medals.insert(event.medal_id()); }});
        connection->addModuleEventHandler(0, 1, {this, &Client::restartSession});
    }
    void destroy() override { connection->dispose(); }

private:
    void loadMedals() {
        auto command = std::make_shared<ClientCommand>(MAIN, main::CommandIds::GET_START_USER_INFO);
        command->setCallback<main::getStartUserInfo::Response>(whileAlive([this](Message& message, ClientCommand&) {
            auto& answer = dynamic_cast<main::getStartUserInfo::Response&>(message);
            for (const auto& medal : answer.medals())
                medals.insert(medal.medal_id());
            isReady = true;
        }));
        connection->pushCommand(command);
    }

    SimulatedNetwork& _network;
    platform::Timer _probe;
    bool _isRestarting = false;
};

struct World {
    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    Ledger ledger{{}, clock};
    SimulatedNetwork network;
    std::shared_ptr<Client> client;

    explicit World(unsigned seed = 1)
        : network([this] { return ledger.makeServer(); }, seed), client(platform::create<Client>(network)) {}
    ~World() {
        client->dispose();
        corelib::GameCookie::setValue("asksOneByOneUntil", 0); // The next one's server has done no harm yet.
    }

    void startClient() {
        client->start();
        loop.advance(1000);
        ASSERT_TRUE(client->isReady);
    }
};

} // namespace

TEST(ConnectionManager, sendsOrdinaryCommandsOneAfterAnotherAndUrgentOnesAtOnce) {
    World world;
    world.startClient();
    world.network.setLatency(100);
    world.client->take(1);
    world.client->take(2);
    world.client->take(3, true);
    const auto optional = std::make_shared<ClientCommand>(MAIN, main::CommandIds::GET_BALANCE);
    optional->isOptional = true;
    world.client->connection->pushCommand(optional, true);
    world.loop.advance(150);
    EXPECT_EQ(world.ledger.timesTaken, (std::map<int, int>{{1, 1}, {3, 1}})) << "2 waits for the answer to 1";
    world.loop.advance(1000);
    EXPECT_EQ(world.client->answers, (std::map<int, int>{{1, 1}, {2, 1}, {3, 1}}));
}

TEST(ConnectionManager, sendsAnEqualWaitingCommandOnceAndAnswersBoth) {
    World world;
    world.startClient();
    world.client->take(1); // Under way: the next ones wait.
    world.client->take(2);
    world.client->take(2);
    world.loop.advance(1000);
    EXPECT_EQ(world.ledger.timesTaken[2], 1);
    EXPECT_EQ(world.client->answers[2], 2);
}

TEST(ConnectionManager, whatIsAskedAheadIsHeardInItsTurn) {
    World world;
    world.startClient();
    world.network.setLatency(100);
    const auto askAhead = [&](std::initializer_list<int> medals) {
        for (const int medal : medals) {
            auto request = std::make_shared<main::takeMedalReward::Request>();
            request->set_medal_id(medal);
            world.client->connection->askAhead(
                std::make_shared<ClientCommand>(MAIN, main::CommandIds::TAKE_MEDAL_REWARD, std::move(request)));
        }
        world.loop.advance(250);
    };
    const auto& medals = world.client->medals;
    askAhead({1, 2, 3});
    EXPECT_EQ(world.ledger.timesTaken, (std::map<int, int>{{1, 1}, {2, 1}, {3, 1}}));
    EXPECT_TRUE(medals.empty()) << "who begins with this answer has not begun yet";
    world.client->take(1);
    world.loop.settle();
    EXPECT_EQ(world.client->answers, (std::map<int, int>{{1, 1}}));
    EXPECT_EQ(medals, std::set{1});
    world.client->take(2);
    world.loop.settle();
    EXPECT_EQ(medals, (std::set{1, 2}));

    world.network.cut(); // Nobody is kept waiting for who asks later, or never.
    world.loop.advance(5'000);
    EXPECT_EQ(medals, (std::set{1, 2, 3}));
    askAhead({4});
    world.client->take(5);
    world.loop.advance(ConnectionConsts::AHEAD_PATIENCE + 500);
    EXPECT_EQ(world.client->answers, (std::map<int, int>{{1, 1}, {2, 1}, {5, 1}}));
    EXPECT_EQ(medals, (std::set{1, 2, 3, 4, 5}));
}

TEST(ConnectionManager, sendsAllAtOnceWhereTheServerBearsIt) {
    World world;
    world.startClient();
    for (const int first : {1, 4}) {
        world.network.server().misbehave<main::takeMedalReward>({.times = 1, .delayMilliseconds = 2'000});
        world.client->connection->refresh([&] {
            for (int medal = first; medal < first + 3; ++medal)
                world.client->take(medal);
            world.client->take(first + 10, true); // Its answer is no reason to ask the next thing.
        });
        world.loop.advance(1'500);
        EXPECT_EQ(world.client->answers[first + 2], first == 1 ? 1 : 0);
        world.loop.advance(3'000);
        EXPECT_EQ(world.client->answers[first + 2], 1);
        world.client->connection->askOneByOne();
    }
}

/// It closes the line without a word when more than so many questions come within a moment.
TEST(ConnectionManager, asksAServerThatDoesNotBearMuchAtOnceOneByOne) {
    for (const size_t most : {3, 0}) {
        World world;
        std::vector<int64_t> asked, closed;
        world.network.server().on<main::takeMedalReward>([&](auto&, const auto&, auto&) {
            asked.push_back(world.loop.now());
            if (asked.size() > most && asked.back() - asked[asked.size() - 1 - most] < 20)
                world.loop.post([&] {
                    if (world.network.cut())
                        closed.push_back(world.loop.now());
                });
        });
        world.client->refresh = [&] {
            for (int medal = 1; medal <= 6; ++medal)
                world.client->take(medal);
        };
        world.client->start();
        world.loop.advance(60'000);
        EXPECT_EQ(world.client->restarts, 0);
        EXPECT_FALSE(world.client->connection->askOneByOne()) << "it does so already";
        ASSERT_GT(closed.size(), 2u);
        EXPECT_LT(closed[1] - closed[0], 200) << "the first try comes at once";
        if (most > 0) {
            EXPECT_EQ(closed.size(), 5u);
            EXPECT_TRUE(world.client->waiting.empty());
        } else {
            EXPECT_LT(closed.size(), 20u) << "it is not knocked at ten times a second";
        }
    }
}

/// As on a tram: lines break all the time, most of them without a word, and between them all is well.
TEST(ConnectionManager, takesBadReceptionForNoServerThatDoesNotBearMuch) {
    World world;
    world.client->refresh = [&] {
        for (int medal = 1; medal <= 6; ++medal)
            world.client->take(medal);
    };
    world.startClient();
    for (int i = 0; i < 10; ++i) {
        world.client->take(7);
        world.network.setSilent(i % 2 == 1);
        world.loop.advance(i % 2 == 1 ? 20'000 : 10);
        world.network.setSilent(false);
        world.network.cut();
        world.loop.advance(i % 3 == 0 ? 60 : 300); // Sometimes it breaks again before it is of any use.
    }
    world.loop.advance(30'000);
    EXPECT_TRUE(world.client->waiting.empty());
    EXPECT_TRUE(world.client->connection->askOneByOne()) << "it did not so far";
}

TEST(ConnectionManager, asksNothingAheadOfAServerThatAnswersInAnotherOrder) {
    World world;
    world.startClient();
    const auto askAhead = [&](int medal) {
        auto request = std::make_shared<main::takeMedalReward::Request>();
        request->set_medal_id(medal);
        world.client->connection->askAhead(
            std::make_shared<ClientCommand>(MAIN, main::CommandIds::TAKE_MEDAL_REWARD, std::move(request)));
    };
    world.network.server().misbehave<main::takeMedalReward>({.times = 1, .delayMilliseconds = 500});
    askAhead(1);
    askAhead(2);
    world.client->take(1);
    world.loop.advance(700);
    EXPECT_EQ(world.client->answers[1], 1) << "he does not wait until somebody asks for the other one";
    askAhead(3);
    world.loop.advance(700);
    EXPECT_EQ(world.ledger.timesTaken.count(3), 0u);
}

TEST(ConnectionManager, goesOnAfterALostConnectionWithoutDoingAnythingTwice) {
    World world;
    world.startClient();
    world.client->take(1);
    world.loop.advance(25); // The server has it, the answer is on its way.
    ASSERT_EQ(world.ledger.timesTaken[1], 1);
    world.network.cut();
    world.loop.advance(2000);
    EXPECT_EQ(world.ledger.timesTaken[1], 1);
    EXPECT_EQ(world.client->answers[1], 1);
    EXPECT_EQ(world.client->medals, std::set<int>({1})) << "the event was repeated";
    EXPECT_EQ(world.client->restarts, 0);
}

TEST(ConnectionManager, keepsTheConnectionAliveAfterSilence) {
    World world;
    world.startClient();
    int pings = 0;
    world.network.server().on<main::ping, proto::common::EmptyResponse>([&](auto&, const auto&, auto&) { ++pings; });
    world.loop.advance(29'000);
    EXPECT_EQ(pings, 0);
    world.loop.advance(62'000);
    EXPECT_EQ(pings, 3);
}

/// Who says nothing for long is gone, to the server, however much he is told meanwhile.
TEST(ConnectionManager, keepsTheConnectionAliveWhileTheServerTalks) {
    World world;
    world.startClient();
    int pings = 0;
    world.network.server().on<main::ping, proto::common::EmptyResponse>([&](auto&, const auto&, auto&) { ++pings; });
    const main::MedalStateChangedEvent news;
    for (int i = 0; i < 5; ++i) {
        world.loop.advance(20'000);
        world.network.server().tellAll(news);
    }
    EXPECT_EQ(pings, 3);
}

TEST(ConnectionManager, noticesALineThatIsSilentWithoutBeingClosed) {
    for (const bool isInDuel : {false, true}) {
        SCOPED_TRACE(isInDuel ? "in a duel" : "waiting for an answer");
        World world;
        world.startClient();
        world.client->isInDuel = isInDuel;
        world.loop.advance(isInDuel ? 30'000 : 0); // The next frame tells the connection what is going on.
        world.network.setSilent(true);
        if (!isInDuel)
            world.client->take(1);
        world.loop.advance(17'000);
        EXPECT_TRUE(world.client->isConnecting);
        world.network.setSilent(false);
        world.loop.advance(15'000);
        EXPECT_FALSE(world.client->isConnecting);
        EXPECT_EQ(world.ledger.timesTaken[1], isInDuel ? 0 : 1);
        EXPECT_EQ(world.client->restarts, 0);
    }
}

TEST(ConnectionManager, asksAgainForTheOneAnswerThatIsMissing) {
    using Trouble = sandbox::game::GameServer::Trouble;
    for (const auto& trouble : {Trouble{.times = 1, .isIgnored = true}, {.times = 1, .delayMilliseconds = 600'000}}) {
        World world;
        world.startClient();
        world.network.server().misbehave<main::takeMedalReward>(trouble);
        world.client->take(1);
        world.client->take(2);
        world.loop.advance(ConnectionConsts::ANSWER_PATIENCE - 1'000);
        EXPECT_TRUE(world.client->errors.empty()) << "it may still come";
        world.loop.advance(10'000);
        EXPECT_EQ(world.client->answers, (std::map<int, int>{{1, 1}, {2, 1}}));
        EXPECT_EQ(world.ledger.timesTaken, (std::map<int, int>{{1, 1}, {2, 1}}));
        EXPECT_EQ(world.client->restarts, 0);
    }
}

TEST(ConnectionManager, goesOnWithoutAnAnswerForWhichNobodyWaits) {
    World world;
    world.startClient();
    world.client->isInDuel = true;
    world.network.server().misbehave<main::getBalance>({.isIgnored = true});
    const auto command = std::make_shared<ClientCommand>(MAIN, main::CommandIds::GET_BALANCE);
    command->isOptional = true;
    world.client->take(1);
    world.client->connection->pushCommand(command);
    world.client->take(2);
    world.loop.advance(100);
    EXPECT_EQ(world.client->answers, (std::map<int, int>{{1, 1}, {2, 1}})) << "nothing queues behind it";
    world.loop.advance(120'000);
    EXPECT_TRUE(world.client->errors.empty()) << world.client->errors.front();
    EXPECT_EQ(world.client->restarts, 0);
}

TEST(ConnectionManager, goesOnWhenOnlyTheAnswerToAKeepAliveCommandIsMissing) {
    World world;
    world.startClient();
    world.client->connection->askOneByOne();
    world.network.server().misbehave<main::ping>({.times = 1, .isIgnored = true});
    world.loop.advance(ConnectionConsts::PING_REPEAT_DELAY + 1'000);
    const main::MedalStateChangedEvent news;
    world.network.server().tellAll(news);
    world.loop.advance(1'000);
    world.client->take(1);
    world.loop.advance(1'000);
    EXPECT_EQ(world.client->answers[1], 1);
}

TEST(ConnectionManager, takesNothingForMissingThatComesBehindAKeepAliveCommand) {
    World world;
    world.startClient();
    world.client->isInDuel = true;
    world.network.setLatency(100);
    world.client->take(1);
    world.loop.advance(200 + ConnectionConsts::PING_DELAY_WHILE_WAITING + 50);
    world.client->take(2, true);
    world.loop.advance(100);      // Both are answered.
    world.clock->advance(20'000); // The device sleeps.
    world.loop.advance(1'000);
    EXPECT_EQ(world.client->answers, (std::map<int, int>{{1, 1}, {2, 1}}));
    EXPECT_TRUE(world.client->errors.empty()) << "the line was given up";
}

TEST(ConnectionManager, sendsWhatWasWishedEarlierFirstAlsoAfterALostConnection) {
    World world;
    std::vector<int> order;
    world.startClient();
    world.network.server().on<main::takeMedalReward>(
        [&](auto&, const auto& request, auto&) { order.push_back(request.medal_id()); });
    world.network.setSilent(true);
    world.client->take(1);
    world.client->take(2, true);
    world.client->take(3);
    world.client->take(4, true);
    world.loop.advance(10);
    world.network.setSilent(false);
    world.network.cut();
    world.loop.advance(5'000);
    EXPECT_EQ(order, (std::vector{1, 2, 4, 3}));
}

TEST(ConnectionManager, hearsEverythingHoweverAnAnswerIsDated) {
    World world;
    world.startClient();
    world.network.server().misbehave<main::takeMedalReward>({.times = 1, .isAhead = true});
    world.client->take(1);
    world.loop.advance(1'000);
    EXPECT_TRUE(world.client->medals.contains(1)) << "the event right behind the answer";
    world.network.server().misbehave<main::takeMedalReward>({.times = 1, .isAhead = true});
    world.client->take(2);
    world.loop.advance(25);
    world.network.cut();
    world.loop.advance(5'000);
    EXPECT_EQ(world.client->medals, (std::set{1, 2})) << "what the broken line has swallowed";
}

TEST(ConnectionManager, whoWasToldThatHisSessionIsOverStaysAway) {
    World world;
    world.startClient();
    auto& connection = *world.client->connection;
    connection.addModuleEventHandler(MAIN, main::EventIds::MEDAL_STATE_CHANGED,
        {world.client.get(), [&] { connection.closeConnection(); }}); // Somebody else plays this account.
    auto request = std::make_shared<main::takeMedalReward::Request>();
    request->set_medal_id(1);
    connection.askAhead(std::make_shared<ClientCommand>(MAIN, main::CommandIds::TAKE_MEDAL_REWARD, request));
    world.loop.advance(200);
    ASSERT_TRUE(world.client->medals.empty()) << "it waits behind an answer for which nobody has asked";
    world.network.cut();
    world.loop.advance(60'000);
    EXPECT_EQ(world.client->restarts, 0);
    EXPECT_FALSE(world.client->isConnecting);
}

TEST(ConnectionManager, findsTheServerAgainAfterAnEventThatCannotBeRead) {
    World world;
    world.startClient();
    auto request = std::make_shared<main::takeMedalReward::Request>();
    request->set_medal_id(1);
    world.client->connection->askAhead(
        std::make_shared<ClientCommand>(MAIN, main::CommandIds::TAKE_MEDAL_REWARD, request));
    world.loop.advance(100);
    main::ContentUnlockedEvent damaged; // As the other event, it says a single field twice.
    damaged.add_content_ids(1);
    damaged.add_content_ids(2);
    world.network.server().tellAll(MAIN, main::EventIds::MEDAL_STATE_CHANGED, &damaged);
    world.loop.advance(100); // It waits behind an answer for which nobody has asked.
    world.loop.post([&] { world.network.cut(); });
    world.loop.advance(5'000);
    world.client->take(2);
    world.loop.advance(1'000);
    EXPECT_EQ(world.client->answers[2], 1);
}

TEST(ConnectionManager, endsASessionInWhichAnAnswerNeverComesButNotOnASlowLine) {
    for (const bool isAnswered : {true, false}) {
        SCOPED_TRACE(isAnswered);
        World world;
        world.startClient();
        world.network.setLatency(isAnswered ? 4'000 : 100);
        world.network.server().misbehave<main::takeMedalReward>({.isIgnored = !isAnswered});
        for (int medal = 1; medal <= 5; ++medal)
            world.client->take(medal, true);
        world.loop.advance(60'000);
        EXPECT_EQ(world.client->answers.size(), isAnswered ? 5 : 0);
        EXPECT_EQ(world.client->errors.empty(), isAnswered) << "the line was given up";
        EXPECT_EQ(world.client->restarts, isAnswered ? 0 : 1);
        EXPECT_TRUE(world.client->waiting.empty());
    }
}

TEST(ConnectionManager, tellsTheAskerOfAnAnswerThatCannotBeRead) {
    World world;
    world.startClient();
    world.network.server().misbehave<main::takeMedalReward>({.times = 1, .isRepeatingFields = true});
    world.client->take(1);
    world.loop.advance(1'000);
    EXPECT_EQ(world.client->answers[1], 1);
    EXPECT_EQ(world.client->failedAnswers, 1);
}

TEST(ConnectionManager, survivesTenThousandFaults) {
    corelib::StageProvider::init(nullptr);
    constexpr int FAULTS = 10'000;
    int faults = 0;
    for (unsigned seed = 1; faults < FAULTS; ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        std::mt19937 random(seed);
        World world(seed);
        world.startClient();
        int lastMedal = 0;
        for (int i = 0; i < 100; ++i) {
            for (unsigned commands = random() % 4; commands > 0; --commands)
                world.client->take(++lastMedal, random() % 3 == 0);
            world.loop.advance(random() % 60);
            bool isHit = true; // Where there is no line yet, none is cut.
            switch (random() % 16) {
            case 0:
                world.network.restartServer();
                break;
            case 1: // So a device's new address looks from here as well.
                world.network.setSilent(true);
                world.loop.advance(random() % 40'000);
                isHit = world.network.cut();
                world.network.setSilent(false);
                break;
            case 2:
                world.network.setLatency(random() % 3000);
                break;
            case 3:
                world.network.setRefusing(true);
                isHit = world.network.cut(random() % 50, random() % 50);
                world.loop.advance(random() % 20'000);
                world.network.setRefusing(false);
                break;
            case 4: // The device sleeps, and its line may be as good as before, or slower.
                world.clock->advance(random() % 60'000);
                corelib::StageProvider::reactivate();
                break;
            default:
                world.network.setLatency(random() % 100);
                isHit = world.network.cut(random() % 200, random() % 200);
                break;
            }
            faults += isHit;
            // Mostly the next fault comes into the middle of regaining the last; sometimes there is time to breathe.
            world.loop.advance(random() % (random() % 3 == 0 ? 20'000 : 500));
        }
        world.network.setLatency(20);
        world.loop.advance(120'000);

        ASSERT_TRUE(world.client->isReady);
        EXPECT_TRUE(world.client->waiting.empty()) << "an answer never came";
        EXPECT_FALSE(world.client->isConnecting) << "input is still held";
        EXPECT_EQ(world.client->gaveUp, 0) << "the client would stand behind a message for good";
        std::set<int> taken;
        for (const auto& [medal, times] : world.ledger.timesTaken) {
            EXPECT_EQ(times, 1) << medal;
            taken.insert(medal);
        }
        for (const auto& [medal, times] : world.client->answers)
            EXPECT_EQ(times, 1) << medal;
        EXPECT_EQ(world.client->medals, taken);
        world.client->take(++lastMedal);
        world.loop.advance(1000);
        EXPECT_EQ(world.client->answers[lastMedal], 1) << "the game stands still";
        if (HasFailure())
            break;
    }
}
