#pragma once

#include "platform/Clock.h"
#include "platform/Loop.h"
#include "proto/Command.h"
#include "sandbox/game/ClientFrame.h"
#include "sandbox/game/Player.h"

#include <google/protobuf/message.h>
#include <nlohmann/json_fwd.hpp>

#include <algorithm>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace proto {
struct Dictionary;
}

namespace sandbox::game {

using google::protobuf::Message;
/// Stands for the request of commands that have none.
using NoRequest = proto::common::EmptyResponse;

/// One connection as the server sees it; a socket, or a test's own.
class Line {
public:
    virtual ~Line() = default;
    virtual void send(std::string bytes) = 0;
    virtual void close() = 0;
};

class GameServer;
struct World;

/// What goes on while one command is carried out.
struct Call {
    GameServer& server;
    Player& player;        ///< A stranger without id before the login.
    bool isAsking = false; ///< The answer tells what is now: asked again, it is not the old one.
};

/// The game server of one machine: sessions, commands, events. It knows nothing of sockets; whoever has a line hands
/// its bytes in. Commands are functions in the files of their modules.
class GameServer {
public:
    struct Options {
        std::string stateFile{};      ///< Players outlive the server here; empty: they don't.
        std::string dictionaryFile{}; ///< The content, for who duels or buys.
        bool isQuiet = false;         ///< Nothing opens by itself before new players, and they know the game already:
                                      ///< tests begin on the home screen.
    };
    explicit GameServer(std::shared_ptr<const platform::Clock> clock);
    GameServer(std::shared_ptr<const platform::Clock> clock, Options options);
    ~GameServer();
    const Options& options() const { return _options; }

    void handleBytes(Line& line, std::string_view bytes);
    void handleClosed(Line& line);

    /// Registers what a command does. It is named as the client asks it; its answer's class only where it is not the
    /// usual.
    template <class Command, class Answer = proto::AnswerTo<Command>>
    void on(std::function<void(Call&, const proto::RequestOf<Command>&, std::type_identity_t<Answer>&)> function) {
        using Request = proto::RequestOf<Command>;
        _commands[{proto::moduleOf<Command>(), proto::commandOf<Command>()}] = {
            [] { return std::make_unique<Request>(); }, [] { return std::make_unique<Answer>(); },
            [function = std::move(function)](Call& call, const Message& request, Message& answer) {
                function(call, static_cast<const Request&>(request), static_cast<Answer&>(answer));
            }};
    }

    /// Sends an event to a player who is connected, and again after a reconnect if it was lost. Who waits for an answer
    /// gets it first.
    void tell(int playerId, const Message& event);
    void tellAll(const Message& event);
    /// The same by its numbers, with a message that need not be its own.
    void tell(int playerId, int moduleId, int eventId, const Message* event = nullptr);
    void tellAll(int moduleId, int eventId, const Message* event = nullptr);

    // --- For the modules ---
    Player* findByDeviceKey(const std::string& key);
    Player* findBySocialId(const std::string& id);
    Player* findPlayer(int id);
    std::map<int, Player>& players() { return _players; }
    Player& createPlayer();
    /// New players begin with the introduction; so it is unless the server is a quiet one.
    void teachNewPlayers() { _isTeaching = true; }
    bool isNickFree(const std::string& nick) const;
    /// Goes on with the session that the present command came under, if it is the player's. Otherwise begins one, and
    /// ends what the player has open elsewhere. Answers its id.
    std::string openSession(Player& player);
    /// The session that the present command came under is one of ours, or there was none.
    bool isSessionKnown() const { return _isSessionKnown; }
    /// The moment of the clock at which the player was heard, or had a line, for the last time.
    int64_t lastSignOf(int playerId) const;
    /// The time of day, also after a restart.
    int64_t wallMilliseconds() const { return _clock->wallMilliseconds(); }
    /// A countdown that has ended says 0: the client asks each second then.
    int secondsUntil(int64_t moment) const {
        return int(std::max(int64_t(0), moment - wallMilliseconds() + 999) / 1'000);
    }
    /// The game's content; read when it is needed first.
    std::shared_ptr<const proto::Dictionary> dictionary();
    /// Writes down what the server knows. It does so by itself after each command that may have changed something.
    void save();
    /// As it is at this moment.
    World& world();
    /// It belongs to what the present command does.
    void countPayment(const google::protobuf::RepeatedField<int32_t>& price);
    /// What a module remembers beside the players. It is written with them, all or nothing, and read after a restart.
    void keep(const std::string& name, std::function<nlohmann::json()> write,
        std::function<void(const nlohmann::json&)> read) {
        _memories[name] = {std::move(write), std::move(read)};
    }

    // --- For who compares what was wished with what was done ---

    /// A command that has changed what the server remembers of who sent it.
    struct Deed {
        std::string name;         ///< "UpgradeItem"
        std::string request;      ///< "artifact_id: 7"
        std::vector<int> price{}; ///< Entry i is resource i + 1; empty when it was free.
    };
    /// Hears of each, before its answer goes out.
    void setWitness(std::function<void(const Deed&)> witness) { _witness = std::move(witness); }

    // --- Misbehaviour, for tests and for trying out ---

    /// How the answer to a command goes wrong; what is not set goes right. Several may go together.
    struct Trouble {
        static constexpr int ALWAYS = -1;

        int times = ALWAYS;               ///< So many commands, then all is well again.
        std::optional<int> errorCode{};   ///< Refused with this; nothing is carried out.
        bool isIgnored = false;           ///< The command is not even looked at.
        int delayMilliseconds = 0;        ///< Before the answer and what follows it.
        bool isTwice = false;             ///< The answer comes again, as a newer one.
        bool isOld = false;               ///< The answer bears a time long past.
        bool isAhead = false;             ///< The answer bears a time that is yet to come.
        bool areEventsFirst = false;      ///< What the command causes is told before it is answered.
        bool isRepeatingFields = false;   ///< Each single field stands in the answer twice.
        bool isOversized = false;         ///< More bytes than a client takes.
        std::optional<size_t> cutAfter{}; ///< The line is closed after so many bytes of the answer.
    };
    /// The latest call for a command wins.
    template <class Command>
    void misbehave(Trouble trouble) {
        misbehave(proto::moduleOf<Command>(), proto::commandOf<Command>(), trouble);
    }
    void misbehave(int moduleId, int commandId, Trouble trouble);
    /// So many events of this kind are never told.
    void loseEvents(int moduleId, int eventId, int times = Trouble::ALWAYS) {
        _lostEvents[{moduleId, eventId}] = times;
    }
    /// It does what it is asked for, and what it would tell of that by itself is lost.
    void setMute(bool isMute) { _isMute = isMute; }
    void behave();

    /// What else can be ordered by hand, by name; the help tells which values do what.
    using Order = std::function<void(const std::string& value)>;
    void onOrder(const std::string& name, const std::string& help, Order order) {
        _orders[name] = {help, std::move(order)};
    }
    /// Its effect lasts until it is told that it is "over", as all misbehaviour is.
    void onLastingOrder(const std::string& name, const std::string& help, const Order& order) {
        onOrder(name, help, order);
        _lastingOrders.push_back(order);
    }
    const auto& orders() const { return _orders; }

private:
    struct Session {
        std::string id;
        int playerId = 0;
        Line* line = nullptr;
        int64_t lastSign = 0;
        std::map<uint32_t, std::string> answers;             ///< Asked again, they are given again.
        int answersDue = 0;                                  ///< Commands that are being carried out.
        std::vector<std::string> untold;                     ///< Events that come after those answers.
        std::deque<std::pair<uint64_t, std::string>> events; ///< The latest, with their timestamps.
        uint64_t repeatedUntil = 0;                          ///< At the last login.
    };
    struct Command {
        std::function<std::unique_ptr<Message>()> newRequest;
        std::function<std::unique_ptr<Message>()> newAnswer;
        std::function<void(Call&, const Message&, Message&)> function;
    };
    struct Memory {
        std::function<nlohmann::json()> write;
        std::function<void(const nlohmann::json&)> read;
    };

    void carryOut(Line& line, const ClientFrame& frame);
    std::string contentOfAnswer(const ClientFrame& frame, Call& call, const Trouble& trouble);
    void answer(Line& line, const std::string& sessionId, uint32_t number, std::string content, const Trouble& trouble);
    void sendAnswer(Line& line, uint32_t number, std::string content, const Trouble& trouble);
    Trouble takeTrouble(int moduleId, int commandId);
    void repeatEvents(Line& line, Session& session);
    void endSessions(int playerId);
    bool isLost(int moduleId, int eventId);
    void sendEvent(Session& session, const std::string& content);
    void tellUntold(const std::string& sessionId);
    uint64_t nextTimestamp();
    void load();
    void read(const nlohmann::json& state);

    std::shared_ptr<const platform::Clock> _clock;
    Options _options;
    bool _isTeaching = !_options.isQuiet;
    std::shared_ptr<const proto::Dictionary> _dictionary;
    std::map<std::pair<int, int>, Command> _commands;
    std::map<int, Player> _players;
    std::map<std::string, Memory> _memories;
    std::string _saved;    ///< What the file says.
    bool _isSaving = true; ///< False while the disk refuses.
    std::unique_ptr<World> _world;
    std::map<std::string, std::unique_ptr<Session>> _sessions;
    std::map<Line*, std::string> _lines; ///< With what has come and is no whole command yet.
    std::map<std::pair<int, int>, Trouble> _troubles;
    std::map<std::pair<int, int>, int> _lostEvents;
    bool _isMute = false;
    std::function<void(const Deed&)> _witness;
    std::vector<int> _paid; ///< For the present command.
    std::map<std::string, std::pair<std::string, Order>> _orders;
    std::vector<Order> _lastingOrders;
    std::vector<platform::Loop::Registration> _delays;
    Line* _callingLine = nullptr;
    Session* _callingSession = nullptr; ///< That the present command came under, or opened.
    bool _isSessionKnown = true;
    uint64_t _lastTimestamp = 0;
};

} // namespace sandbox::game
