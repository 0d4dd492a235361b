#pragma once

#include "game/ui/text/GameTextField.h"
#include "proto/rewards.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// What some places bring. It is golden while the player holds one of them.
class PlaceRewardView : public toolkit::SimpleGroup {
public:
    static constexpr double WIDTH = 620, HEIGHT = 136;

    using Reward = proto::main::CompletitionReward;

    void setReward(const Reward& reward);
    /// -1: he holds none.
    void setPlayerPlace(int place);

protected:
    PlaceRewardView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    Reward _reward;
    bool _isSelected = false;
    std::shared_ptr<toolkit::ScaleImage> _background;
    std::shared_ptr<ui::GameTextField> _places;
    std::shared_ptr<toolkit::HorizontalGroup> _rewards;
};

} // namespace game::screens
