#pragma once

#include "tests/sandbox/game/DuelMirror.h"
#include "tests/sandbox/game/ScriptedClient.h"

#include <optional>
#include <random>

namespace tests {

/// Somebody who plays duels over a real line, and tells afterwards what he has seen. His client may be started anew.
class ScriptedPlayer : public platform::Object {
public:
    /// Begins to look for an opponent.
    void fight();
    /// Has heard of an opponent and not yet of the end.
    bool isFighting() const { return _stage == Stage::FIGHTING; }
    bool isResting() const { return _stage == Stage::RESTING; }
    void restartClient();
    ScriptedClient& client() { return *_client; }

    /// Of the present or the last duel: what stood there when each turn began.
    const std::map<int, std::string>& course() const { return _course; }
    /// Moves that the server took, and moves that it told: the same ones, if the client was never started anew.
    const std::vector<std::string>& takenMoves() const { return _taken; }
    const std::vector<std::string>& toldMoves() const { return _told; }
    bool wasRestarted() const { return _wasRestarted; }
    bool hasWon() const { return _hasWon; }

protected:
    ScriptedPlayer(int port, std::string key, int userId, unsigned seed)
        : _port(port), _key(std::move(key)), _userId(userId), _random(seed) {}
    void initInstance() override { startClient(); }
    void destroy() override { _client->dispose(); }

private:
    enum class Stage { RESTING, SEARCHING, FIGHTING };

    void startClient();
    void askActivity();
    void search();
    void askState();
    void handleEvent(int eventId, const std::string& content);
    void move();
    void swap();
    void cast();
    void rest();
    int below(int limit) { return int(_random() % unsigned(limit)); }
    template <class Request>
    void send(int commandId, Request& request, const std::string& move);

    int _port;
    std::string _key;
    int _userId;
    std::mt19937 _random;
    std::shared_ptr<ScriptedClient> _client;
    platform::Timer _thinking;

    Stage _stage = Stage::RESTING;
    std::optional<DuelMirror> _duel;
    std::vector<proto::combat::SpellKey> _spells;
    std::map<int, std::string> _course;
    std::vector<std::string> _taken;
    std::vector<std::string> _told;
    bool _wasRestarted = false;
    bool _hasWon = false;
};

} // namespace tests
