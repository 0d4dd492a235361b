#pragma once

#include "platform/Clock.h"
#include "proto/common.pb.h"
#include "sandbox/game/Player.h"

#include <deque>
#include <functional>
#include <google/protobuf/message.h>
#include <memory>
#include <string>
#include <string_view>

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

/// What goes on while one command is carried out.
class Call {
public:
    GameServer& server;
    Player& player; ///< A stranger without id before the login.

    /// Told to the player after the answer.
    void tell(int moduleId, int eventId, std::shared_ptr<Message> event = nullptr) {
        events.push_back({moduleId, eventId, std::move(event)});
    }

private:
    friend class GameServer;
    struct Event {
        int moduleId;
        int eventId;
        std::shared_ptr<Message> message;
    };
    Call(GameServer& s, Player& p) : server(s), player(p) {}
    std::vector<Event> events;
};

/// The game server of one machine: sessions, commands, events. It knows nothing of sockets; whoever has a line hands its
/// bytes in. Commands are functions in the files of their modules.
class GameServer {
public:
    struct Options {
        std::string stateFile; ///< Players outlive the server here; empty: they don't.
    };
    explicit GameServer(std::shared_ptr<const platform::Clock> clock, Options options = {});
    ~GameServer();

    void handleBytes(Line& line, std::string_view bytes);
    void handleClosed(Line& line);

    /// Registers what a command does. Commands without a request message take `NoRequest`.
    template <class Request, class Answer>
    void on(int moduleId, int commandId, std::function<void(Call&, const Request&, Answer&)> function) {
        _commands[{moduleId, commandId}] = {
            [] { return std::make_unique<Request>(); }, [] { return std::make_unique<Answer>(); },
            [function = std::move(function)](Call& call, const Message& request, Message& answer) {
                function(call, static_cast<const Request&>(request), static_cast<Answer&>(answer));
            }};
    }

    /// Sends an event to a player who is connected, and again after a reconnect if it was lost.
    void tell(int playerId, int moduleId, int eventId, const Message* event = nullptr);

    // --- For the modules ---
    Player* findByDeviceKey(const std::string& key);
    Player* findBySocialId(const std::string& id);
    Player* findPlayer(int id);
    Player& createPlayer();
    bool isNickFree(const std::string& nick) const;
    /// Begins a session for the line whose command is carried out; answers its id.
    std::string openSession(Player& player);
    /// The session that the present command came under is one of ours, or there was none.
    bool isSessionKnown() const { return _isSessionKnown; }
    void save();

    // --- Misbehaviour, for tests and for trying out ---
    struct Trouble {
        /// Asked before a command is carried out: anything but 0 is answered instead, as the error code.
        std::function<int(int moduleId, int commandId)> refuse;
        /// The command is not even looked at.
        std::function<bool(int moduleId, int commandId)> ignore;
    };
    Trouble trouble;

    /// How often each command number was carried out: more than once is a fault.
    int timesCarriedOut(const std::string& sessionId, uint32_t commandNumber) const;

private:
    struct Session {
        std::string id;
        int playerId = 0;
        Line* line = nullptr;
        std::map<uint32_t, std::string> answers; ///< Asked again, they are given again.
        std::map<uint32_t, int> carriedOut;
        std::deque<std::pair<uint64_t, std::string>> events; ///< The latest, with their timestamps.
    };
    struct LineState {
        std::string received;
        Session* session = nullptr;
    };
    struct Command {
        std::function<std::unique_ptr<Message>()> newRequest;
        std::function<std::unique_ptr<Message>()> newAnswer;
        std::function<void(Call&, const Message&, Message&)> function;
    };
    struct Frame {
        std::string sessionId;
        int moduleId;
        uint32_t number;
        int commandId;
        std::string_view message;
    };

    static size_t readFrame(std::string_view bytes, Frame& frame);
    void carryOut(Line& line, const Frame& frame);
    void sendFrame(Line& line, uint32_t number, uint64_t timestamp, const std::string& content);
    void repeatEvents(Line& line, Session& session);
    void sendEvent(Session& session, int moduleId, int eventId, const Message* event);
    uint64_t nextTimestamp();
    void load();

    std::shared_ptr<const platform::Clock> _clock;
    Options _options;
    std::map<std::pair<int, int>, Command> _commands;
    std::map<int, Player> _players;
    std::map<std::string, std::unique_ptr<Session>> _sessions;
    std::map<Line*, LineState> _lines;
    Line* _callingLine = nullptr;
    bool _isSessionKnown = true;
    uint64_t _lastTimestamp = 0;
};

} // namespace sandbox::game
