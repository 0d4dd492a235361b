#pragma once

#include "game/ui/offers/ShopSubscriptionItem.h"
#include "game/ui/offers/TilesStrip.h"

namespace game::screens {

/// The subscriptions that the player may buy or has already.
class ShopSubscriptionsView : public toolkit::SimpleGroup {
protected:
    ShopSubscriptionsView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void updateSubscriptions();
    void handleTriggered(platform::Event& event);

    std::shared_ptr<ui::TilesStrip> _strip;
};

} // namespace game::screens
