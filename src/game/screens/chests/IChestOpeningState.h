#pragma once

#include "game/data/ItemData.h"
#include "game/screens/chests/ChestFrame.h"
#include "proto/common.pb.h"

#include <map>

namespace game::screens {

/// How a chest's rewards come to light. It is given them while the chest still opens, and is ready when the first one
/// can be shown.
class IChestOpeningState : public ChestFrame {
public:
    /// False when there is nothing to show.
    virtual bool parseRewards(
        const std::vector<proto::common::RefundedReward>& rewards, std::map<int, int> quantitiesByArtikulId) = 0;
    /// It is on the screen. Its last reward closes the screen.
    virtual void startShowingRewards() = 0;
};

} // namespace game::screens
