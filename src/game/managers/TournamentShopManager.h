#pragma once

#include "game/managers/BaseShopManager.h"

namespace proto::tournaments {
class tournamentShopGetInfo_Response;
}

namespace game::managers {

/// What can be had for tournament prizes. What was bought stays on offer until there are others.
class TournamentShopManager : public BaseShopManager {
public:
    static TournamentShopManager& getInstance();

    const Items& items() const { return _items; }
    void updateShopInfo() override;
    void buyItem(const ItemPtr& item, Handler succeeded = {}, Handler failed = {});

protected:
    TournamentShopManager() = default;

private:
    void handleShopInfo(const proto::tournaments::tournamentShopGetInfo_Response& answer);

    Items _items;
};

} // namespace game::managers
