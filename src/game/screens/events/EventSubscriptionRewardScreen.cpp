#include "game/screens/events/EventSubscriptionRewardScreen.h"

#include "game/data/EventsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/SubscriptionsManager.h"
#include "proto/dictionary/offers.pb.h"

namespace game::screens {

using data::EventsConsts;

void EventSubscriptionRewardScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    EventWithRewardsScreen::applyParams(params);
    if (!event())
        return;
    const int id = tag(EventsConsts::META_SUBSCRIPTION);
    corelib::Properties properties{{"interval_reward_id", id},
        {"days", tag(EventsConsts::META_SUBSCRIPTION_REWARDS_COUNT)},
        {"time_left", managers::SubscriptionsManager::getInstance().secondsLeft(id)}};
    addReceived(properties, getRewards());
    count("subscription reward", properties);
}

EventSubscriptionRewardScreen::Rewards EventSubscriptionRewardScreen::getRewards() const {
    Rewards rewards;
    if (const auto subscription = dic().getIntervalReward(tag(EventsConsts::META_SUBSCRIPTION)))
        for (const auto& reward : subscription->rewards())
            for (int day = 0; day < tag(EventsConsts::META_SUBSCRIPTION_REWARDS_COUNT); ++day)
                rewards.push_back(reward);
    return rewards;
}

} // namespace game::screens
