#pragma once

#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/managers/SubscriptionData.h"

#include <map>
#include <set>

namespace proto::daily {
class NewIntervalRewardEvent;
class getActiveIntervalRewards_Response;
class getAvailableIntervalRewardOptions_Response;
} // namespace proto::daily

namespace game::managers {

/// What the player has for a time: subscriptions, and whatever else brings something each day. While it lasts the
/// server gives its rewards.
class SubscriptionsManager : public GameManager {
public:
    static constexpr std::string_view SUBSCRIPTIONS_CHANGED = "subscriptionsChanged";
    /// With a `NewIntervalReward`.
    static constexpr std::string_view NEW_INTERVAL_REWARD = "newIntervalReward";
    struct NewIntervalReward {
        int intervalRewardId;
        int duration; ///< Seconds more.
    };

    static SubscriptionsManager& getInstance();

    /// Null when the player does not have it.
    const data::ActiveSubscriptionData* getActiveSubscriptionData(int itemId) const;
    /// 0 when he does not.
    int secondsLeft(int itemId) const;
    using Subscriptions = std::vector<std::shared_ptr<SubscriptionData>>;
    /// All on sale and all that the player has, in their order. Each caller gets his answer.
    void getAllSubscriptions(platform::Callback<void(const Subscriptions&)> callback);
    void refresh() override;

protected:
    SubscriptionsManager() = default;
    void handleInit() override;

private:
    void checkIntervalRewards();
    void requestActiveSubscriptions();
    void handleActiveSubscriptions(const proto::daily::getActiveIntervalRewards_Response& answer);
    Subscriptions collect(const proto::daily::getAvailableIntervalRewardOptions_Response& answer);
    void handleNewIntervalReward(const proto::daily::NewIntervalRewardEvent& event);
    void logUnknown(const char* what, int id);

    std::map<int, data::ActiveSubscriptionData> _activeSubscriptionsData;
    std::set<int> _unknownIds; ///< Told to the log.
};

} // namespace game::managers
