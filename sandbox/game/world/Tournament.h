#pragma once

#include "proto/tournaments.pb.h"
#include "sandbox/game/world/Rivals.h"
#include "sandbox/game/world/Season.h"

namespace proto::main::dictionaryData {
class Tournament;
}

namespace sandbox::game {

class GameServer;
struct Player;

/// Who pays the entry may fight until he has lost three times. Each attempt is paid by its wins, and the end of the
/// tournament by the place among all.
class Tournament {
public:
    Tournament(GameServer& server, Rivals& rivals) : _server(server), _rivals(rivals) {}

    void goOn();
    /// Begins an attempt, if none is under way. An error of `putTournamentRequest`, or 0.
    int enter(Player& player);
    void countDuel(Player& player, bool isWinner);
    void tell(proto::tournaments::TournamentInfo& info) const;
    void tell(const Player& player, proto::tournaments::UserTournamentInfo& info) const;

private:
    using Standings = std::vector<proto::tournaments::UserInfo>;
    using Record = proto::main::dictionaryData::Tournament;

    std::shared_ptr<const Record> record() const;
    /// The best first.
    Standings standings() const;
    void start();
    void finish();
    void endAttempt(Player& player, bool isTimeOver);

    GameServer& _server;
    Rivals& _rivals;
    Season _season{_server, "tournament", 86'400, 6 * 3'600};
};

} // namespace sandbox::game
