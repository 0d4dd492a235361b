#pragma once

#include "proto/rating.pb.h"
#include "sandbox/game/world/Rivals.h"
#include "sandbox/game/world/Season.h"

namespace sandbox::game {

class GameServer;
struct Player;

/// The short competition beside the leagues: each duel in the arena brings points, and the first places a reward. Who
/// fights while it runs takes part.
class Race {
public:
    Race(GameServer& server, Rivals& rivals) : _server(server), _rivals(rivals) {}

    void goOn();
    void countDuel(Player& player, bool isWinner);
    void tell(const Player& player, proto::rating::MiniRatingInfo& info) const;
    void giveReward(Player& player, proto::rating::takeMiniRatingReward::Response& answer);

private:
    using Standings = std::vector<proto::rating::UserMiniRating>;

    int tierOf(const Player& player) const;
    bool takesPart(const Rival& rival) const { return rival.id % 6 == 0; }
    /// The best first.
    Standings standings() const;
    void finish();

    GameServer& _server;
    Rivals& _rivals;
    static constexpr int DAYS = 2;
    Season _season{_server, "race", DAYS * 86'400, 6 * 3'600};
};

} // namespace sandbox::game
