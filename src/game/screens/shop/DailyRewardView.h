#pragma once

#include "game/data/RewardList.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// The gift of one day. Of several only the best is shown.
class DailyRewardView : public toolkit::SimpleGroup {
public:
    enum class State { NORMAL, TAKEN, CURRENT };

    void setState(State state);
    void setRewards(const data::RewardList& rewards);

protected:
    DailyRewardView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    std::shared_ptr<ui::GameImage> _background;
    std::shared_ptr<toolkit::SimpleGroup> _rewardHolder;
};

} // namespace game::screens
