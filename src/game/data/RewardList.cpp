/*
 * Stores addresses inside the refunded message, which must outlive the list.
 */
#include "game/data/RewardList.h"

#include "proto/common.pb.h"
namespace game::data {

void RewardList::add(const proto::common::RefundedReward& refunded) {
    _entries.push_back({&refunded.reward(), &refunded});
}

} // namespace game::data
