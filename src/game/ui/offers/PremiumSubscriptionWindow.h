#pragma once

#include "game/managers/SubscriptionsManager.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/windows/LayoutPopupContainer.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

namespace game::ui {

/// What premium brings, how long the player still has it, and for how long he may buy it.
class PremiumSubscriptionWindow : public LayoutPopupContainer {
protected:
    explicit PremiumSubscriptionWindow(std::shared_ptr<managers::SubscriptionData> subscription);
    void createChildren() override;
    void initInstance() override;
    void handleReadyForOpen() override;

private:
    void addBonuses(toolkit::Group& row);
    void addOptions(toolkit::Group& row);
    void updateStatus();

    std::shared_ptr<managers::SubscriptionData> _subscription;
    std::shared_ptr<toolkit::ButtonComponent> _up, _down;
    std::shared_ptr<toolkit::VerticalScrollableGroup> _list;
    std::shared_ptr<toolkit::VerticalGroup> _bonuses;
    std::shared_ptr<GameTextField> _statusText;
};

} // namespace game::ui
