#include "game/screens/events/EventPaymentCompensationScreen.h"

#include "game/data/EventsConsts.h"

namespace game::screens {

EventPaymentCompensationScreen::Rewards EventPaymentCompensationScreen::getRewards() const {
    constexpr size_t RESOURCES = 5;
    proto::common::Reward reward;
    reward.set_reward_id(proto::common::reward::Id::RESOURCES);
    for (size_t i = 0; i < RESOURCES; ++i)
        reward.add_params(tag(data::EventsConsts::META_RESOURCES, i));
    return {reward};
}

} // namespace game::screens
