#pragma once

#include "game/ui/rewards/BaseRewardViewProvider.h"

namespace game::ui {

/// Rewards as small squares that tell more at a tap.
class RewardItemViewsProvider final : public BaseRewardViewProvider {
public:
    explicit RewardItemViewsProvider(const data::RewardList& rewards)
        : BaseRewardViewProvider(RewardEntry::read(rewards)) {}

private:
    ViewPtr createView(const RewardEntry& entry) const override { return entry.createItemView(); }
};

} // namespace game::ui
