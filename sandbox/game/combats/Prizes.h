#pragma once

#include "sandbox/game/Ledger.h"
#include "sandbox/game/combats/Combat.h"

namespace proto::main::dictionaryData {
class RatingRank;
}

namespace sandbox::game {

/// What a duel brings to one who fought in it.
class Prizes {
public:
    Prizes(GameServer& server, const Combat& combat, Player& player);

    const Ledger::Rewards& rewards() const { return _rewards; }
    /// Gives them, and counts the duel among the player's own.
    void give();

private:
    void addArena();
    void addCampaign();
    void add(int kind, const std::vector<int>& params);
    void addChest();
    bool isGuardianBeaten() const;
    /// Null below the first one.
    std::shared_ptr<const proto::main::dictionaryData::RatingRank> league() const;
    int coinsForRow() const;
    /// Of winning this combat of the campaign.
    bool isFirstTime() const;

    GameServer& _server;
    const Combat& _combat;
    Player& _player;
    bool _isWinner;
    int _campaignId;
    int _winsInRow;
    Ledger::Rewards _rewards;
};

} // namespace sandbox::game
