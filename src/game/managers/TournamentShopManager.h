#pragma once

#include "corelib/ServerTime.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/data/ItemData.h"

#include <memory>
#include <vector>

namespace proto::tournaments {
class tournamentShopGetInfo_Response;
}

namespace game::managers {

/// What can be had for tournament prizes. The server changes the offers from time to time; what was bought stays among
/// them until then, and the goods come with the items.
class TournamentShopManager : public GameManager {
public:
    static constexpr std::string_view TOURNAMENT_SHOP_ITEMS_CHANGED = "shopItemsChanged";
    /// With the offer's `shopItemId`.
    static constexpr std::string_view SHOP_ITEM_WAS_BOUGHT = "shopItemWasBought";

    using ItemPtr = std::shared_ptr<data::ItemData>;
    using Handler = platform::Callback<void()>;

    static TournamentShopManager& getInstance();

    /// The cheapest first.
    const std::vector<ItemPtr>& items() const { return _items; }
    void updateShopInfo();
    void buyItem(const ItemPtr& item, Handler succeeded = {}, Handler failed = {});

protected:
    TournamentShopManager() = default;
    void handleInit() override;

private:
    void handleShopInfo(const proto::tournaments::tournamentShopGetInfo_Response& answer);
    void handleBought(const data::ItemData& item);

    std::vector<ItemPtr> _items;
};

} // namespace game::managers
