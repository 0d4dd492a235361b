#pragma once

#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"

namespace game::combat {

class Combat;

/// Finds the player an opponent, for the arena or a tournament. How far the search is stands in the combat's state.
class PVPManager : public GameManager {
public:
    static PVPManager& getInstance();

    /// The present search is an attempt in a tournament.
    bool isInTournament() const { return _isInTournament; }
    void startArenaCombat() { start(&PVPManager::requestPutPvpRequest); }
    /// Who takes no part in the tournament yet pays its entry with it.
    void startTournamentCombat() { start(&PVPManager::requestPutTournamentRequest); }
    void requestPutPvpRequest();
    void requestPutTournamentRequest();
    void requestDiscardPvpRequest();
    void requestDiscardPvpOpponent();

protected:
    PVPManager() = default;
    void handleInit() override;

private:
    void start(void (PVPManager::*request)());
    std::shared_ptr<Combat> beginSearch(bool isInTournament);
    void handleSearchEnded();
    void handleServerEvent(int eventId, google::protobuf::Message* message);

    bool _isInTournament = false;
};

} // namespace game::combat
