#pragma once

#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"

namespace game::combat {

/// Finds the player an opponent, for the arena or a tournament. How far the search is stands in the combat's state.
class PVPManager : public GameManager {
public:
    static PVPManager& getInstance();

    /// The present search is an attempt in a tournament.
    bool isInTournament() const { return _isInTournament; }
    void startArenaCombat();
    void requestPutPvpRequest();
    void requestDiscardPvpRequest();
    void requestDiscardPvpOpponent();

protected:
    PVPManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    void handleServerEvent(int eventId, google::protobuf::Message* message);

    bool _isInTournament = false;
};

} // namespace game::combat
