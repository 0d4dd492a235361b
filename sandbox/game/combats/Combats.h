#pragma once

#include "proto/main.pb.h"
#include "sandbox/game/Player.h"
#include "sandbox/game/combats/Combat.h"

#include <nlohmann/json_fwd.hpp>

#include <list>
#include <map>
#include <random>

namespace sandbox::game {

/// All who fight, and all who look for somebody to fight with.
class Combats {
public:
    static constexpr int SEARCH_SECONDS = 30;

    explicit Combats(GameServer& server);

    /// The duel that the player is in; null when there is none.
    Combat* find(int playerId);
    bool isBusy(int playerId) { return find(playerId) || _searches.contains(playerId); }

    /// Finds an opponent within moments: whoever looks for one too, else a machine.
    void search(const Player& player, Combat::Kind::Value kind);
    /// False when the player did not search, or has an opponent already.
    bool withdraw(int playerId) { return _searches.erase(playerId) > 0; }
    void startCampaign(const Player& player, int campaignId);

    void tellActivity(int playerId, proto::main::Activity& activity) const;
    /// To who has not come to the result of his last duel: his session ended before he could.
    void tellResult(const Player& player);
    void leaveResult(int playerId) { _results.erase(playerId); }

private:
    struct Search {
        Combat::Kind::Value kind;
        int64_t end;
        platform::Loop::Registration alarm;
    };

    std::shared_ptr<const duel::Rules> rules();
    nlohmann::json write() const;
    void read(const nlohmann::json& state);

    Combat::Side human(const Player& player);
    bool isHungry(const Item& item) const;
    /// He is as strong as this rating. Guardians have their own.
    Combat::Side machine(int userId, int monsterId, int rating);
    Combat::Setting campaign(const Player& player, int campaignId, uint64_t seed);
    void dress(proto::common::UserInfo& info, int monsterId) const;
    void nameMachines(Combat::Setting& setting) const;
    int guardianOf(int rating) const;
    /// A machine that is as strong as the player.
    Combat::Side rival(const Player& player, Combat::Kind::Value kind);
    void endSearch(int playerId);
    void meet(Combat::Side one, Combat::Side other, Combat::Kind::Value kind);
    Combat& start(Combat::Setting setting);
    void finish(const Combat& combat);

    GameServer& _server;
    std::mt19937 _random;
    std::shared_ptr<const duel::Rules> _rules;
    std::map<int, Search> _searches; ///< By player.
    int _searchEnd = proto::combat::EventIds::PVP_OPPONENT_FOUND;
    std::list<Combat> _combats;
    std::map<int, proto::combat::GameOverEvent> _results; ///< By player, until he has seen it.
    std::optional<duel::Opponent::Strength> _hands;       ///< Of a machine that plays for all humans.
};

} // namespace sandbox::game
