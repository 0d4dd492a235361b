#include "game/managers/TimerChestsManager.h"

#include "corelib/Logger.h"
#include "game/data/RewardsUtils.h"
#include "game/managers/UserManager.h"
#include "proto/common.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"
#include "services/analytics/Analytics.h"

#include <algorithm>

namespace game::managers {

using core::ResourcesData;
using data::ItemData;
using data::RewardsUtils;
namespace items = proto::items;

namespace {

constexpr int ITEMS = items::ModId::MODULE_ID;

} // namespace

TimerChestData::TimerChestData(const proto::common::UnlockableContainerInfo& info)
    : _itemData(std::make_shared<ItemData>(std::make_shared<ItemData::Info>(info.art_info()))),
      _isLocked(info.is_locked()) {}

int TimerChestData::fullTimeToOpenInSeconds() const {
    const auto& container = _itemData->artikulDic()->container();
    return container.has_container_premium_backtimer() && UserManager::getInstance().isPremium()
               ? container.container_premium_backtimer()
               : container.container_backtimer();
}

ResourcesData TimerChestData::currentOpenPrice() const {
    ResourcesData price(_itemData->artikulDic()->container().open_price());
    if (_isLocked)
        return price;
    const int left = _itemData->containerTimer(), full = fullTimeToOpenInSeconds();
    const double share = full > 0 ? std::clamp(double(left) / full, 0.0, 1.0) : left > 0;
    return price.multiplicationAndCeil(share);
}

TimerChestsManager& TimerChestsManager::getInstance() {
    static const auto instance = platform::create<TimerChestsManager>();
    return *instance;
}

void TimerChestsManager::handleInit() {
    listenToServer(ITEMS, {this, &TimerChestsManager::handleServerEvent});
    refresh();
}

void TimerChestsManager::handleDeinit() {
    _timerChests.clear(); // The next player's may have the same numbers.
}

void TimerChestsManager::refresh() {
    ServerRequester::ask<items::getUnlockableContainersInfo>({this, &TimerChestsManager::handleChests});
}

void TimerChestsManager::handleChests(const items::getUnlockableContainersInfo::Response& info) {
    std::vector<ChestPtr> chests;
    for (const auto& container : info.containers()) {
        const auto chest = std::make_shared<const TimerChestData>(container);
        const auto known = find(chest->itemData()->artifactId());
        if (!chest->itemData()->artikulDic()) {
            corelib::Logger::logWarning(this, "Unknown chest " + std::to_string(chest->itemData()->artikulId()));
        } else if (known != _timerChests.end() && (*known)->isLocked() == chest->isLocked()) {
            (*known)->itemData()->updateDic(); // New content may have another price for it.
            (*known)->itemData()->setContainerTimer(chest->itemData()->containerTimer());
            chests.push_back(*known); // The player may be looking at it.
        } else {
            chests.push_back(chest);
        }
    }
    _timerChests = std::move(chests);
    completeInit();
    raise(TIMER_CHESTS_CHANGED);
}

std::vector<TimerChestsManager::ChestPtr>::iterator TimerChestsManager::find(int artifactId) {
    return std::ranges::find_if(
        _timerChests, [&](const ChestPtr& chest) { return chest->itemData()->artifactId() == artifactId; });
}

void TimerChestsManager::handleServerEvent(int eventId, Message* event) {
    if (eventId == items::EventIds::NEW_UNLOCKABLE_CONTAINER) {
        const auto& added = dynamic_cast<const items::NewUnlockableContainerEvent&>(*event);
        const auto chest = std::make_shared<const TimerChestData>(added.container_info());
        if (!chest->itemData()->artikulDic())
            return;
        if (find(chest->itemData()->artifactId()) != _timerChests.end())
            return; // Told twice, it is there once.
        _timerChests.push_back(chest);
    } else if (eventId == items::EventIds::UNLOCKABLE_CONTAINER_REMOVED) {
        const auto place = find(dynamic_cast<const items::UnlockableContainerRemovedEvent&>(*event).artifact_id());
        if (place == _timerChests.end())
            return;
        _timerChests.erase(place);
    } else if (eventId == items::EventIds::UNLOCKABLE_CONTAINER_ADVANCED) {
        const auto& advanced = dynamic_cast<const items::UnlockableContainerAdvancedEvent&>(*event);
        const auto place = find(advanced.artifact_id());
        if (place == _timerChests.end())
            return;
        (*place)->itemData()->setContainerTimer(advanced.new_backtimer());
    } else {
        return; // Those of the bag.
    }
    raise(TIMER_CHESTS_CHANGED);
}

bool TimerChestsManager::isUnlockingAnyChest() const {
    return std::ranges::any_of(_timerChests, [](const ChestPtr& chest) { return !chest->isLocked(); });
}

void TimerChestsManager::startUnlockContainer(
    const std::shared_ptr<ItemData>& chest, Handler succeeded, Handler failed) {
    items::startUnlockingContainer::Request request;
    request.set_artifact_id(chest->artifactId());
    ServerRequester::ask<items::startUnlockingContainer>(request,
        {this,
            [this, succeeded] {
                refresh();
                succeeded();
            }},
        std::move(failed));
}

void TimerChestsManager::openUnlockedContainer(
    const ChestPtr& chest, bool isNow, platform::Callback<void(const Rewards&)> succeeded, Handler failed) {
    items::openUnlockedContainer::Request request;
    request.set_artifact_id(chest->itemData()->artifactId());
    request.set_open_now(isNow);

    const int fullTime = chest->fullTimeToOpenInSeconds();
    auto properties = UserManager::getInstance().getFullUserPropertiesForLogging();
    properties.set("item_id", chest->itemData()->artikulId());
    properties.set("timer", fullTime);
    properties.set("time_skipped", chest->isLocked() ? fullTime : chest->itemData()->containerTimer());
    chest->currentOpenPrice().addToLogProperties(properties, "spent");
    ServerRequester::ask<items::openUnlockedContainer>(request,
        whileAlive([properties, succeeded](const items::openUnlockedContainer::Response& answer) mutable {
            const auto& rewards = answer.container_rewards();
            succeeded(Rewards(rewards.begin(), rewards.end()));
            RewardsUtils::getResourcesData(rewards).addToLogProperties(properties, "received");
            if (const auto refund = RewardsUtils::getRefundResources(rewards); !refund.isZero())
                refund.addToLogProperties(properties, "refund");
            services::Analytics::event(services::Analytics::EVENT_CATEGORY_ACTION, "chest opened", properties);
        }),
        std::move(failed));
}

} // namespace game::managers
