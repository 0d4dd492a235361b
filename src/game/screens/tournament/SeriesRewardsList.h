#pragma once

#include "proto/rewards.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// What wins in one attempt bring, side by side.
class SeriesRewardsList : public toolkit::VerticalGroup {
public:
    using Rewards = google::protobuf::RepeatedPtrField<proto::main::RangeReward>;

    void show(const Rewards& rewards, int wins);
    /// The one that the player would get now stands out.
    void setWins(int wins);

protected:
    SeriesRewardsList() : VerticalGroup(10, toolkit::HorizontalAlign::CENTER) {}
    void createChildren() override;

private:
    std::shared_ptr<toolkit::HorizontalGroup> _row;
};

} // namespace game::screens
