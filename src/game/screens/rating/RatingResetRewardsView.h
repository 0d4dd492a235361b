#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// When the ratings of the best are cut, and the chests that they get for it.
class RatingResetRewardsView : public toolkit::VerticalGroup {
protected:
    RatingResetRewardsView() : VerticalGroup(10) {}
    void createChildren() override;
    void initInstance() override;

private:
    void addChests();
    void updateTime();

    std::shared_ptr<ui::GameTextField> _time;
};

} // namespace game::screens
