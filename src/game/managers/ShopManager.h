#pragma once

#include "game/managers/BaseShopManager.h"

namespace proto::shop {
class shopGetInfo_Response;
}

namespace game::managers {

/// Chests and consumables for the resources that players win.
class ShopManager : public BaseShopManager {
public:
    static ShopManager& getInstance();

    /// Each is sold once.
    const Items& items() const { return _items; }
    /// These stay on sale.
    const Items& premiumItems() const { return _premiumItems; }
    /// Until there are other offers.
    const corelib::CountdownData& shopRegenTimer() const { return _shopRegenTimer; }

    void updateShopInfo() override { requestInfo(false); }
    /// Other offers at once.
    void regenShopItems() { requestInfo(true); }
    void buyItem(const ItemPtr& item, bool isPremium, Handler succeeded = {}, Handler failed = {});

protected:
    ShopManager() = default;

private:
    void requestInfo(bool isForcingNewItems);
    void handleShopInfo(const proto::shop::shopGetInfo_Response& answer);

    Items _items;
    Items _premiumItems;
    corelib::CountdownData _shopRegenTimer;
};

} // namespace game::managers
