#include "game/managers/SubscriptionsManager.h"

#include "corelib/Logger.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/UserProperties.h"
#include "proto/daily.pb.h"
#include "services/analytics/Analytics.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::managers {

namespace daily = proto::daily;
using corelib::CountdownData;
using toolkit::TimeController;

namespace {

constexpr int MODULE = daily::ModId::MODULE_ID;

} // namespace

SubscriptionsManager& SubscriptionsManager::getInstance() {
    static const auto instance = platform::create<SubscriptionsManager>();
    return *instance;
}

void SubscriptionsManager::handleInit() {
    refresh();
    auto& billing = BillingManager::getInstance();
    listen(billing, BillingManager::INTERVAL_REWARD_OPTION_BOUGHT, {this, &SubscriptionsManager::refresh});
    listen(billing, BillingManager::RESOURCE_REWARD_OPTION_BOUGHT, {this, &SubscriptionsManager::refresh});
    listenToServer(
        MODULE, daily::EventIds::NEW_INTERVAL_REWARD, {this, &SubscriptionsManager::handleNewIntervalReward});
}

void SubscriptionsManager::refresh() {
    checkIntervalRewards();
    requestActiveSubscriptions();
}

/// Lets the server give what is due.
void SubscriptionsManager::checkIntervalRewards() {
    using Answer = daily::checkIntervalRewards::Response;
    ServerRequester::ask<daily::checkIntervalRewards>(whileAlive([this](const Answer& answer) {
        TimeController::replaceCountdown({this, &SubscriptionsManager::checkIntervalRewards}, answer.check_backtimer());
    }));
}

// --- What the player has ---

void SubscriptionsManager::requestActiveSubscriptions() {
    ServerRequester::ask<daily::getActiveIntervalRewards>({this, &SubscriptionsManager::handleActiveSubscriptions});
}

void SubscriptionsManager::handleActiveSubscriptions(const daily::getActiveIntervalRewards::Response& answer) {
    _activeSubscriptionsData.clear();
    int firstEnd = 0;
    for (const auto& reward : answer.active_interval_rewards()) {
        if (reward.backtimer() <= 0)
            continue;
        _activeSubscriptionsData.insert_or_assign(
            reward.item_id(), data::ActiveSubscriptionData{reward.item_id(), CountdownData(reward.backtimer())});
        firstEnd = firstEnd == 0 ? reward.backtimer() : std::min(firstEnd, reward.backtimer());
    }
    TimeController::replaceCountdown({this, &SubscriptionsManager::requestActiveSubscriptions}, firstEnd);
    raise(SUBSCRIPTIONS_CHANGED);
    completeInit();
}

const data::ActiveSubscriptionData* SubscriptionsManager::getActiveSubscriptionData(int itemId) const {
    const auto found = _activeSubscriptionsData.find(itemId);
    return found == _activeSubscriptionsData.end() ? nullptr : &found->second;
}

int SubscriptionsManager::secondsLeft(int itemId) const {
    const auto* active = getActiveSubscriptionData(itemId);
    return active ? active->expirationTimer.countdown() : 0;
}

void SubscriptionsManager::handleNewIntervalReward(const daily::NewIntervalRewardEvent& event) {
    UserProperties::sendEvent(services::Analytics::EVENT_CATEGORY_ACTION, "interval reward received",
        {{"interval_reward_id", event.item_id()}, {"added_time", event.duration()},
            {"total_time", event.duration() + secondsLeft(event.item_id())}});
    refresh();
    raise(NEW_INTERVAL_REWARD, NewIntervalReward{event.item_id(), event.duration()});
}

// --- For the shop ---

void SubscriptionsManager::getAllSubscriptions(platform::Callback<void(const Subscriptions&)> callback) {
    using Answer = daily::getAvailableIntervalRewardOptions::Response;
    ServerRequester::ask<daily::getAvailableIntervalRewardOptions>(
        {this, [this, callback = std::move(callback)](const Answer& answer) { callback(collect(answer)); }});
}

/// What is hidden is not sold, but who has it sees it.
SubscriptionsManager::Subscriptions SubscriptionsManager::collect(
    const daily::getAvailableIntervalRewardOptions::Response& answer) {
    std::map<int, std::shared_ptr<SubscriptionData>> byItemId;
    const auto subscriptionOf = [&](const SubscriptionData::RewardPtr& reward) -> SubscriptionData& {
        auto& subscription = byItemId[reward->item_id()];
        if (!subscription)
            subscription = std::make_shared<SubscriptionData>(reward);
        return *subscription;
    };
    for (const int optionId : answer.option_ids()) {
        const auto option = dic().getIntervalRewardOption(optionId);
        const auto reward = option ? dic().getIntervalReward(option->item_id()) : nullptr;
        if (!reward)
            logUnknown("offer", optionId);
        else if (!reward->is_hidden())
            subscriptionOf(reward).addIntervalRewardOption(option);
    }
    for (const auto& [itemId, active] : _activeSubscriptionsData) {
        if (const auto reward = dic().getIntervalReward(itemId))
            subscriptionOf(reward).setActiveSubscriptionData(active);
        else
            logUnknown("reward", itemId);
    }
    Subscriptions subscriptions;
    for (const auto& [itemId, subscription] : byItemId)
        subscriptions.push_back(subscription);
    std::ranges::stable_sort(subscriptions, {}, [](const auto& each) { return each->intervalReward()->sort_order(); });
    return subscriptions;
}

void SubscriptionsManager::logUnknown(const char* what, int id) {
    if (_unknownIds.insert(id).second)
        corelib::Logger::logWarning(
            this, std::string("The dictionary lacks interval ") + what + " " + std::to_string(id));
}

} // namespace game::managers
