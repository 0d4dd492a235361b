#include "sandbox/game/combats/Combat.h"

#include "proto/Codec.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/GameHost.h"
#include "sandbox/game/Ledger.h"
#include "tests/sandbox/game/ScriptedPlayer.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <filesystem>

using namespace sandbox::game;
using testing::ElementsAre;
using tests::ScriptedClient;
using tests::ScriptedPlayer;
namespace combat = proto::combat;
using combat::CommandIds;
using combat::EventIds;

namespace {

constexpr int COMBAT = combat::ModId::MODULE_ID;
constexpr int MAIN = proto::main::ModId::MODULE_ID;

/// Two who always meet each other, and a server that may be started anew.
class CombatTest : public testing::Test {
protected:
    CombatTest() {
        std::filesystem::remove(stateFile);
        startServer();
        for (const int i : {0, 1}) {
            Player& player = server->createPlayer();
            player.deviceKey = "key" + std::to_string(i);
            player.nick = "Player" + std::to_string(i);
            ids[i] = player.id;
        }
        for (const int i : {0, 1})
            players[i] = platform::create<ScriptedPlayer>(port, "key" + std::to_string(i), ids[i], unsigned(i));
        loop.advance(1'000);
    }
    ~CombatTest() override {
        for (const auto& player : players)
            player->dispose();
        gameHost->dispose();
        server.reset();
        std::filesystem::remove(stateFile);
    }

    void startServer() {
        if (gameHost)
            gameHost->dispose();
        server.reset();
        server = std::make_unique<GameServer>(clock,
            GameServer::Options{.stateFile = stateFile, .dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"});
        server->orders().at("seed").second(std::to_string(below(1'000)));
        gameHost = platform::create<GameHost>(*server, port);
        port = gameHost->port();
    }
    void breakSomething(bool isRestarting) {
        auto& player = *players[below(2)];
        if (isRestarting && below(12) == 0) {
            startServer();
            ++restarts;
        } else if (isRestarting && below(4) == 0) {
            player.restartClient();
        } else if (below(10) == 0) {
            player.client().silence();
        } else if (below(2) == 0) {
            player.client().cutAfterSending(size_t(below(120)));
        } else { // Often at once: then it is an answer that gets lost.
            player.client().cutAfterReceiving(size_t(below(2) * below(3'000)));
        }
    }
    int below(int limit) { return int(random() % unsigned(limit)); }

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    std::string stateFile = testing::TempDir() + "combats" + std::to_string(getpid());
    std::unique_ptr<GameServer> server;
    std::shared_ptr<GameHost> gameHost;
    int port = 0;
    int ids[2]{};
    std::shared_ptr<ScriptedPlayer> players[2];
    std::mt19937 random{8};
    int restarts = 0;
};

// DUEL_COUNT=1000 plays more of them.
TEST_F(CombatTest, twoPlayersSeeTheSameDuelThroughAllFaultsOfTheLine) {
    const char* wish = std::getenv("DUEL_COUNT");
    const int count = wish ? std::atoi(wish) : 40;
    size_t turns = 0;
    int wins = 0;
    for (int duel = 1; duel <= count; ++duel) {
        for (const int i : {0, 1}) {
            server->findPlayer(ids[i])->cultId = 1 + (duel + i * duel / 6) % 6;
            players[i]->fight();
        }
        const int64_t beginning = loop.now();
        while (!players[0]->isResting() || !players[1]->isResting()) {
            loop.advance(500);
            ASSERT_LT(loop.now(), beginning + 30 * 60'000) << "duel " << duel << " stands still";
            // Where programs are started anew, their moves can't be followed to the end: so only in some duels.
            if (players[0]->isFighting() && players[1]->isFighting() && below(8) == 0)
                breakSomething(duel % 3 == 0);
        }
        for (const auto& [turn, state] : players[0]->course()) {
            const auto other = players[1]->course().find(turn);
            if (other != players[1]->course().end()) {
                ASSERT_EQ(state, other->second) << "duel " << duel << ", turn " << turn;
            }
        }
        turns += players[0]->course().size();
        for (const int i : {0, 1}) {
            if (!players[i]->wasRestarted()) {
                ASSERT_EQ(players[i]->takenMoves(), players[i]->toldMoves()) << "duel " << duel;
            }
            ASSERT_EQ(server->findPlayer(ids[i])->triggers[Trigger::DUELS], duel);
        }
        const int won = server->findPlayer(ids[0])->triggers[Trigger::WINS];
        ASSERT_EQ(won + server->findPlayer(ids[1])->triggers[Trigger::WINS], duel);
        wins = won;
    }
    // Whoever builds a client by this server sees all that a duel can bring.
    EXPECT_THAT(tests::DuelMirror::seenFields(),
        testing::IsSupersetOf({"CellsChanged.target_cell", "FieldChanges.flags", "SpellCastedEvent.delay",
            "CombatPhaseEvent.applied_delayed_spells", "CombatPhaseEvent.long_effects_change",
            "TurnDoneEvent.triggered_effects", "SpellCastedEvent.triggered_effects", "PlayerChanges.added_long_effects",
            "PlayerChanges.removed_long_effect_ids", "SpellChanges.cast_count", "PlayerInfo.runes"}));
    std::cout << count << " duels, " << turns / size_t(count) << " turns each, " << restarts
              << " restarts of the server, " << wins << " won by the first\n";
}

/// One who asks by hand and writes down what comes.
class CombatOrderTest : public testing::Test {
protected:
    void SetUp() override {
        player().deviceKey = "key";
        player().nick = "Player";
        client = platform::create<ScriptedClient>(gameHost->port(), "key",
            ScriptedClient::Listener{.started = [] {},
                .lost = [] {},
                .event =
                    [this](int moduleId, int eventId, const std::string& content) {
                        if (moduleId == COMBAT)
                            events.emplace_back(eventId, content);
                    }});
        loop.advance(100);
    }
    ~CombatOrderTest() override {
        client->dispose();
        gameHost->dispose();
    }

    Player& player() { return *server.findPlayer(playerId); }

    template <class Answer>
    Answer ask(int moduleId, int commandId, google::protobuf::Message* request = nullptr) {
        Answer answer;
        client->ask(moduleId, commandId, request,
            [&](const std::string& content) { EXPECT_EQ(proto::Codec::decode(content, answer), ""); });
        loop.advance(0);
        return answer;
    }
    int ask(int commandId) { return ask<proto::common::DefaultResponse>(COMBAT, commandId).error_code(); }
    int activity() {
        return int(ask<proto::main::getUserState::Response>(MAIN, proto::main::CommandIds::GET_USER_STATE)
                       .activity()
                       .activity());
    }
    int cheat(int action) {
        combat::adminCombatAction::Request request;
        request.set_action(action);
        return ask<proto::common::DefaultResponse>(COMBAT, CommandIds::ADMIN_COMBAT_ACTION, &request).error_code();
    }
    int startCampaign(int combatId) {
        combat::putPveRequest::Request request;
        request.set_combat_id(uint32_t(combatId));
        return ask<proto::common::DefaultResponse>(COMBAT, CommandIds::PUT_PVE_REQUEST, &request).error_code();
    }

    std::vector<int> takeEventIds() {
        std::vector<int> ids;
        for (const auto& [id, content] : std::exchange(events, {}))
            ids.push_back(id);
        return ids;
    }
    template <class Event>
    Event lastEvent(int eventId) {
        Event event;
        const auto last =
            std::ranges::find(events.rbegin(), events.rend(), eventId, &std::pair<int, std::string>::first);
        EXPECT_TRUE(last != events.rend() && proto::Codec::decode(last->second, event).empty());
        return event;
    }

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    GameServer server{clock, {.stateFile = "", .dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"}};
    std::shared_ptr<GameHost> gameHost = platform::create<GameHost>(server);
    int playerId = server.createPlayer().id;
    std::shared_ptr<ScriptedClient> client;
    std::vector<std::pair<int, std::string>> events;
};

TEST_F(CombatOrderTest, whoeverLetsThreeTurnsPassLoses) {
    player().rating = 100;
    ask(CommandIds::PUT_PVP_REQUEST);
    EXPECT_EQ(activity(), 2) << "searching";
    loop.advance(5'000);
    EXPECT_EQ(activity(), 3) << "preparing";
    loop.advance(3'000);
    EXPECT_THAT(takeEventIds(), ElementsAre(EventIds::PVP_OPPONENT_FOUND, EventIds::COMBAT_STARTED));
    EXPECT_EQ(activity(), 4) << "fighting";
    ask<combat::getGameInfo::Response>(COMBAT, CommandIds::GET_GAME_INFO);
    EXPECT_EQ(ask(CommandIds::READY_TO_COMBAT), 0);
    EXPECT_GE(lastEvent<combat::CombatPhaseEvent>(EventIds::COMBAT_PHASE).next_turn_backtimer(), 34'000)
        << "a turn, and the beginning before";

    int turns = 0;
    for (int seconds = 0; activity() == 4 && seconds < 600; ++seconds)
        loop.advance(1'000);
    for (const auto& [id, content] : events) {
        combat::CombatPhaseEvent phase;
        if (id == EventIds::COMBAT_PHASE && proto::Codec::decode(content, phase).empty())
            turns += phase.combat_phase_id() == combat::CombatPhase::CPH_USER_ACTION &&
                     phase.turn_owner_user_id() == playerId;
    }
    EXPECT_EQ(turns, 3);
    EXPECT_EQ(std::ranges::count_if(events,
                  [](const auto& event) { return event.second.find("duel.speech.last_chance") != std::string::npos; }),
        1)
        << "he was warned";
    const auto end = lastEvent<combat::GameOverEvent>(EventIds::GAME_OVER);
    EXPECT_FALSE(end.won());
    EXPECT_LT(player().rating, 100);
    EXPECT_EQ(activity(), 6) << "lost";
    ask<NoRequest>(MAIN, proto::main::CommandIds::CLEAR_WINNER_LOSER_STATES);
    EXPECT_EQ(activity(), 1) << "idle";
}

TEST_F(CombatOrderTest, whoeverIsGoneForAMinuteLoses) {
    ask(CommandIds::PUT_PVP_REQUEST);
    loop.advance(10'000);
    server.orders().at("opponent").second("gone");
    loop.advance(59'000);
    EXPECT_EQ(activity(), 4);
    loop.advance(1'000);
    EXPECT_TRUE(lastEvent<combat::GameOverEvent>(EventIds::GAME_OVER).won());

    ask(CommandIds::PUT_PVP_REQUEST);
    loop.advance(10'000);
    client->dispose();
    loop.advance(59'000);
    EXPECT_EQ(player().triggers[Trigger::DUELS], 1);
    loop.advance(1'000);
    EXPECT_EQ(player().triggers[Trigger::DUELS], 2);
    EXPECT_EQ(player().triggers[Trigger::WINS], 1);
}

TEST_F(CombatOrderTest, searchesEndInAllWays) {
    EXPECT_EQ(ask(CommandIds::DISCARD_PVP_REQUEST), -1);
    ask(CommandIds::PUT_PVP_REQUEST);
    EXPECT_EQ(ask(CommandIds::DISCARD_PVP_REQUEST), 0);
    for (const auto& [order, seconds, eventId] : {std::tuple("nobody", 30, EventIds::PVP_REQUEST_TIMEDOUT),
             std::tuple("discarded", 4, EventIds::PVP_REQUEST_DISCARDED)}) {
        server.orders().at("search").second(order);
        ask(CommandIds::PUT_PVP_REQUEST);
        loop.advance(seconds * 1'000 - 100);
        EXPECT_THAT(takeEventIds(), ElementsAre());
        loop.advance(100);
        EXPECT_THAT(takeEventIds(), ElementsAre(eventId));
        EXPECT_EQ(activity(), 1);
    }
}

TEST_F(CombatOrderTest, theCampaignOpensStepByStep) {
    using Action = combat::adminCombatAction::request::ActionType;
    player().beginTraining();
    EXPECT_EQ(startCampaign(99), combat::putPveRequest::Errors::COMBAT_NOT_FOUND);
    EXPECT_EQ(startCampaign(2), combat::putPveRequest::Errors::PREV_COMBAT_NOT_COMPLETED);
    const int coins = player().balance[0];
    for (int id = 1; player().triggers[Trigger::TRAINING_OPEN]; ++id) {
        ASSERT_EQ(startCampaign(id), 0);
        EXPECT_EQ(startCampaign(id), combat::putPveRequest::Errors::ALREADY_IN_COMBAT);
        const auto state = ask<combat::getGameInfo::Response>(COMBAT, CommandIds::GET_GAME_INFO);
        EXPECT_EQ(state.game_info().combat_id(), id);
        cheat(Action::WIN);
        EXPECT_TRUE(lastEvent<combat::GameOverEvent>(EventIds::GAME_OVER).won());
        EXPECT_THAT(player().wonCombats, testing::SizeIs(id));
    }
    EXPECT_GT(player().balance[0], coins);
}

TEST_F(CombatOrderTest, anyWinOnTheMapOpensTheArenaToANewAvatar) {
    constexpr int JOY = 2;
    const auto mayEnter = [&] {
        const auto& restriction = server.dictionary()->cults.find(JOY)->pvp_restrictions(0);
        return player().triggers[restriction.trigger_id()] <= restriction.upper_bound();
    };
    EXPECT_TRUE(mayEnter()) << "whoever had him before there was any training";
    for (const int card : server.dictionary()->artikulGroups.find(JOY)->artikul_ids())
        Ledger(server, player()).giveItem(card);
    EXPECT_FALSE(mayEnter());
    player().wonCombats = {1};
    const int coins = player().balance[0];
    for (const int avatar : {1, JOY}) {
        player().cultId = avatar;
        ASSERT_EQ(startCampaign(1), 0);
        cheat(combat::adminCombatAction::request::ActionType::WIN);
        EXPECT_EQ(mayEnter(), avatar == JOY);
    }
    EXPECT_EQ(player().balance[0], coins) << "a place pays once";
}

/// A duel of the player with somebody else, who does nothing by himself. Both have the mana for any spell.
class CombatTimesTest : public CombatOrderTest {
protected:
    void SetUp() override {
        CombatOrderTest::SetUp();
        server.findPlayer(otherId)->deviceKey = "other";
        other = platform::create<ScriptedClient>(gameHost->port(), "other",
            ScriptedClient::Listener{.started = [] {}, .lost = [] {}, .event = [](int, int, const std::string&) {}});
        loop.advance(100);
    }
    ~CombatTimesTest() override { other->dispose(); }

    enum Spells { LUNGE = 11, COLD = 64 };
    enum Classes { VALOR = 1, SORROW = 6 };

    void begin(int ownClass, int otherClass, int otherHealth = 100) {
        const auto rules = std::make_shared<const sandbox::duel::Rules>(*server.dictionary());
        const auto sideOf = [&](int id, int classId, int health) {
            Combat::Side side{.duelist = rules->duelist(classId, id)};
            side.info.set_user_id(id);
            side.duelist.skills[sandbox::duel::Skill::MANA] = 100;
            side.duelist.skills[sandbox::duel::Skill::HEALTH] = health;
            side.isPetHungry = id == hungryPetsOwner;
            return side;
        };
        combat.emplace(server, rules,
            Combat::Setting{.sides = {sideOf(playerId, ownClass, 100), sideOf(otherId, otherClass, otherHealth)},
                .seed = 7,
                .opening = {.firstUserId = playerId}},
            [this](Combat&) { isEnded = true; });
        for (const int id : {playerId, otherId})
            combat->setReady(id);
        loop.advance(4'000);
        beginning = takeScript();
    }
    /// What has been said and written since, with the events between.
    std::string takeScript() {
        std::string script;
        for (const auto& [id, content] : std::exchange(events, {})) {
            combat::DebugSpeechEvent speech;
            if (id != EventIds::DEBUG_SPEECH || !proto::Codec::decode(content, speech).empty()) {
                script += std::to_string(id) + " ";
                continue;
            }
            const auto message = nlohmann::json::parse(speech.text());
            for (const auto& element : message["elements"])
                script += element["key"].get<std::string>() + " ";
        }
        return script;
    }

    int otherId = server.createPlayer().id;
    std::shared_ptr<ScriptedClient> other;
    std::optional<Combat> combat;
    bool isEnded = false;
    int hungryPetsOwner = 0;
    std::string beginning; ///< As `takeScript` tells it.
};

TEST_F(CombatTimesTest, whosePetIsHungryIsToldOnce) {
    for (const int id : {playerId, otherId}) {
        hungryPetsOwner = id;
        begin(VALOR, SORROW);
        std::string script = beginning;
        for (int turns = 0; turns < 5; ++turns) {
            combat->skipTurn();
            loop.advance(5'000);
            script += takeScript();
        }
        const size_t first = script.find("duel.speech.hungry_pet");
        EXPECT_NE(first, std::string::npos);
        EXPECT_EQ(first, script.rfind("duel.speech.hungry_pet"));
    }
}

TEST_F(CombatTimesTest, theLastBlowIsSeenBeforeTheDuelEnds) {
    begin(VALOR, SORROW, 10);
    ASSERT_EQ(combat->cast(playerId, {LUNGE}, {}), 0);
    loop.advance(0);
    EXPECT_EQ(takeScript(), "-18 -18 5 12 ") << "the number waits for the spell; then nobody moves any more";
    loop.advance(2'000);
    EXPECT_FALSE(isEnded);
    EXPECT_EQ(combat->cast(playerId, {LUNGE}, {}), combat::doTurn::Errors::INCORRECT_PHASE);
    loop.advance(3'000);
    EXPECT_TRUE(isEnded);

    isEnded = false;
    begin(VALOR, SORROW);
    combat->surrender(otherId);
    loop.advance(0);
    EXPECT_TRUE(isEnded) << "here is nothing to be seen";
}

TEST_F(CombatTimesTest, whoseHandsAreFrozenIsNotWaitedForLong) {
    begin(SORROW, VALOR);
    const auto pass = [&] {
        const int turn = combat->duel().turnNumber();
        const int64_t start = loop.now();
        while (combat->duel().turnNumber() == turn && !combat->duel().isOver())
            loop.advance(500);
        return int(loop.now() - start) / 1'000;
    };
    for (int i = 0; i < 3; ++i) {
        ASSERT_EQ(combat->cast(playerId, {COLD}, {}), 0) << i;
        combat->skipTurn();
        loop.advance(0);
        EXPECT_THAT(takeScript(), testing::HasSubstr("duel.speech.frozen"));
        EXPECT_LE(pass(), 16);
        for (int turns = 0; turns < 8; ++turns) // Until the spell is ready again.
            combat->skipTurn();
        loop.advance(5'000);
    }
    EXPECT_FALSE(combat->duel().isOver()) << "that was not his fault";
    EXPECT_GE(pass(), 25);
}

} // namespace
