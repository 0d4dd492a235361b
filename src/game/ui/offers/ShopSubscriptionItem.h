#pragma once

#include "game/managers/SubscriptionsManager.h"
#include "game/ui/offers/OfferTile.h"
#include "toolkit/component/HScale3Bar.h"

namespace game::ui {

/// A subscription: for how long it can be had, and how long it still runs for who has it. One that is not on offer can
/// only be looked at.
class ShopSubscriptionItem : public OfferTile {
public:
    using SubscriptionPtr = std::shared_ptr<managers::SubscriptionData>;

    const SubscriptionPtr& subscriptionData() const { return _subscription; }
    void setSubscriptionData(const SubscriptionPtr& subscription);

protected:
    ShopSubscriptionItem() = default;
    void createChildren() override;

private:
    void updateTitle();
    void showOption();

    SubscriptionPtr _subscription;
    std::shared_ptr<RecordImage> _picture;
    std::shared_ptr<toolkit::SimpleGroup> _durationBlock;
    std::shared_ptr<GameTextField> _durationText;
};

} // namespace game::ui
