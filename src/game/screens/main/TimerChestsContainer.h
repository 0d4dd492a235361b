#pragma once

#include "game/screens/main/TimerChest.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// The player's chests that open with time. Those that wait for him jump in turn.
class TimerChestsContainer : public toolkit::VerticalGroup {
public:
    void updateChests();

protected:
    TimerChestsContainer() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void advanceTime(double seconds);

    std::vector<std::shared_ptr<TimerChest>> _chestViews;
    double _animationTime = 0;
};

} // namespace game::screens
