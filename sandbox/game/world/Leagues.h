#pragma once

#include "proto/rating.pb.h"
#include "sandbox/game/world/Rivals.h"

namespace sandbox::game {

class GameServer;
struct Player;

/// The ratings of all who play. Once a week what is above the league of chaos melts, and who stood there is paid.
class Leagues {
public:
    Leagues(GameServer& server, Rivals& rivals);

    void goOn(int64_t now);
    /// The best of all, and those around whoever asks.
    void tellTop(const Player& asking, proto::rating::getUserRating::Response& answer) const;
    int ratingOf(int userId) const;

private:
    using Standings = std::vector<proto::rating::UserRating>;

    int chaosThreshold() const;
    /// Of the league of chaos and above, the best first.
    Standings standings() const;
    void cutRatings();

    GameServer& _server;
    Rivals& _rivals;
    int64_t _nextCut = 0;
};

} // namespace sandbox::game
