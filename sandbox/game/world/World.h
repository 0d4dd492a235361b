#pragma once

#include "sandbox/game/world/Leagues.h"
#include "sandbox/game/world/Race.h"
#include "sandbox/game/world/Tournament.h"

namespace sandbox::game {

/// What goes on beside the player.
struct World {
    explicit World(GameServer& server) : leagues(server, rivals), race(server, rivals), tournament(server, rivals) {}

    /// It moves when somebody looks.
    void goOn(int64_t now) {
        rivals.playUntil(now);
        leagues.goOn(now);
        race.goOn();
        tournament.goOn();
    }

    Rivals rivals;
    Leagues leagues;
    Race race;
    Tournament tournament;
};

} // namespace sandbox::game
