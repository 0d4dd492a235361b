#include "game/core/Core.h"
#include "game/managers/DailyQuestsManager.h"
#include "platform/Application.h"
#include "platform/HttpClient.h"
#include "platform/TcpListener.h"
#include "tests/game/main/DuelClient.h"

#include <regex>

using platform::create;
using platform::TcpConnection;

namespace {

/// Lies between the client and a server. Its lines can fall silent for good: nothing comes through, nobody hears of an
/// end, and new ones are fine.
class Relay {
public:
    explicit Relay(int port) : _port(port) {}
    ~Relay() { _listener->dispose(); }
    int port() const { return _listener->port(); }
    void silence() {
        for (const auto& line : _lines)
            line->isSilent = true;
    }

private:
    struct Line {
        std::shared_ptr<TcpConnection> near, far;
        bool isSilent = false;
    };

    void accept(const std::shared_ptr<TcpConnection>& near) {
        const auto line = _lines.emplace_back(std::make_shared<Line>());
        line->near = near;
        const auto carry = [line = line.get()](const auto& from, const auto& to) {
            if (line->isSilent)
                from->read();
            else if (to->isConnected())
                to->write(from->read());
        };
        const auto end = [line = line.get()] {
            if (!line->isSilent)
                line->near->close(), line->far->close();
        };
        line->far = create<TcpConnection>(
            platform::TcpHandlers{.connected = [=, line = line.get()] { carry(line->near, line->far); },
                .received = [=, line = line.get()] { carry(line->far, line->near); },
                .closed = end,
                .failed = [end](const std::string&) { end(); }});
        near->setHandlers({.connected = {},
            .received = [=, line = line.get()] { carry(line->near, line->far); },
            .closed = end,
            .failed = [end](const std::string&) { end(); }});
        line->far->connect("127.0.0.1", _port, 10'000);
    }

    int _port;
    std::vector<std::shared_ptr<Line>> _lines;
    std::shared_ptr<platform::TcpListener> _listener =
        create<platform::TcpListener>(0, [this](auto& connection) { accept(connection); });
};

} // namespace

/// What a phone's day has and a desktop's has not: other networks, a pocket, a night.
class OrdinaryDayTest : public tests::DuelClient {
protected:
    /// Its configuration leads the client over the relays.
    void SetUp() override {
        provoke();
        auto settings = webHost.settings();
        game.emplace(settings.gamePort);
        web.emplace(webHost.port());
        settings.gamePort = game->port();
        webHost.setSettings(settings);
        std::string text;
        const auto call = platform::HttpClient::send({.url = webHost.address() + "/mobile/client_config/1.0.0"},
            {.completed = [&](std::string& body) { text = body; }});
        run(1);
        text = std::regex_replace(
            text, std::regex(":" + std::to_string(webHost.port())), ":" + std::to_string(web->port()));
        ASSERT_NE(text, "");
        webHost.misbehave("/mobile/client_config", {.instead = text});
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause();
    }
    /// The next test of this process begins with the addresses that this one has learnt.
    void TearDown() override {
        webHost.behave();
        stop();
        start();
        runToHome();
        pause();
    }
    void changeNetworks() {
        game->silence();
        web->silence();
    }

    std::optional<Relay> game, web;
};

TEST_F(OrdinaryDayTest, whoWalksOutOfTheHouseInADuelGoesOn) {
    enterArena();
    ASSERT_TRUE(runUntil([&] { return isOwnTurn() && isTouchable(); }, 90));
    run(1);
    changeNetworks();
    ASSERT_TRUE(runUntil([&] { return !isTouchable(); }, 20)) << "nobody notices";
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }, 5)) << shownText();
    EXPECT_TRUE(isInGame());
}

TEST_F(OrdinaryDayTest, whoTakesThePhoneOutOfHisPocketDoesNotWaitForADeadLine) {
    platform::Application::getInstance().setActive(false);
    run(1);
    changeNetworks();
    clock->advance(600'000); // The system has stopped us.
    platform::Application::getInstance().setActive(true);
    ASSERT_TRUE(runUntil([&] { return !isTouchable(); }, 5)) << "nobody notices";
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }, 5)) << shownText();
}

TEST_F(OrdinaryDayTest, theMorningBringsOtherQuests) {
    auto& quests = game::managers::DailyQuestsManager::getInstance();
    const auto ids = [&] {
        std::set<int> all;
        for (const auto& quest : quests.dailyQuests())
            all.insert(quest.quest_id());
        return all;
    };
    const auto yesterdays = ids();
    platform::Application::getInstance().setActive(false);
    run(14 * 3600); // It is half past twelve by the tests' clock.
    platform::Application::getInstance().setActive(true);
    run(5);
    EXPECT_NE(ids(), yesterdays);
}
