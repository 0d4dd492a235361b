#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// What the player has got, as cards side by side under a title. More than there is room for can be dragged.
class RewardsPlate : public toolkit::SimpleGroup {
public:
    ui::GameTextField& title() { return *_title; }
    void addReward(std::shared_ptr<display::DisplayObject> view);

protected:
    RewardsPlate() = default;
    void createChildren() override;

private:
    std::shared_ptr<ui::GameTextField> _title;
    std::shared_ptr<toolkit::HorizontalGroup> _row;
};

} // namespace game::screens
