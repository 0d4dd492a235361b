#pragma once

#include "game/core/Waiting.h"
#include "game/screens/shop/DailyRewardView.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// A calendar of gifts for coming each day, and the one that waits today.
class ShopDailyRewardsView : public toolkit::HorizontalGroup {
protected:
    ShopDailyRewardsView();
    void createChildren() override;
    void initInstance() override;
    void destroy() override;

private:
    void addCalendar();
    void addTodaysGift();
    void updateData();
    void updateTodaysGift();
    void updateTimer();
    void handleRewardsLoaded();
    void takeReward();

    std::vector<std::shared_ptr<DailyRewardView>> _days;
    std::shared_ptr<ui::GameTextField> _title;
    std::shared_ptr<DailyRewardView> _todaysGift;
    std::shared_ptr<ui::SmallGreenTextButton> _takeButton;
    std::shared_ptr<toolkit::VerticalGroup> _timer; ///< In the place of the button, when today's has been taken.
    std::shared_ptr<ui::GameTextField> _timerText;
    core::Waiting _waiting;
};

} // namespace game::screens
