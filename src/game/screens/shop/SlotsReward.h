#pragma once

#include "toolkit/component/groups/HorizontalGroup.h"

namespace proto::common {
class Reward;
}

namespace game::screens {

enum class SlotsNumbers { SHORT, FULL };

/// What a spin brings, as an icon and a number. Null for kinds that have no such picture.
std::shared_ptr<toolkit::SmartDisplayObjectContainer> createSlotsReward(
    const proto::common::Reward& reward, SlotsNumbers numbers);

/// The player's winnings, in words and in a picture.
class SlotsRewardView : public toolkit::HorizontalGroup {
public:
    /// Null when there is nothing to show for this reward.
    static std::shared_ptr<SlotsRewardView> create(const proto::common::Reward& reward);

protected:
    explicit SlotsRewardView(std::shared_ptr<toolkit::SmartDisplayObjectContainer> value);
    void createChildren() override;

private:
    std::shared_ptr<toolkit::SmartDisplayObjectContainer> _value;
};

} // namespace game::screens
