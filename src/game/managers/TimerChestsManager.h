#pragma once

#include "game/core/GameManager.h"
#include "game/core/ResourcesData.h"
#include "game/core/ServerRequester.h"
#include "game/data/ItemData.h"

#include <vector>

namespace proto::common {
class RefundedReward;
class UnlockableContainerInfo;
} // namespace proto::common
namespace proto::items {
class getUnlockableContainersInfo_Response;
}

namespace game::managers {

/// A chest that opens with time: at first it waits, then its countdown runs, and in the end it costs nothing.
class TimerChestData {
public:
    explicit TimerChestData(const proto::common::UnlockableContainerInfo& info);

    const std::shared_ptr<data::ItemData>& itemData() const { return _itemData; }
    /// Its countdown has not been started.
    bool isLocked() const { return _isLocked; }
    /// For this player.
    int fullTimeToOpenInSeconds() const;
    /// It falls with the time that is left.
    core::ResourcesData currentOpenPrice() const;

private:
    std::shared_ptr<data::ItemData> _itemData;
    bool _isLocked;
};

/// The player's chests that open with time, one after the other.
class TimerChestsManager : public GameManager {
public:
    static constexpr std::string_view TIMER_CHESTS_CHANGED = "timerChestsChanged";

    using ChestPtr = std::shared_ptr<const TimerChestData>;
    using Rewards = std::vector<proto::common::RefundedReward>;

    static TimerChestsManager& getInstance();

    const std::vector<ChestPtr>& timerChests() const { return _timerChests; }
    /// Also when its time has come and nobody has opened it yet.
    bool isUnlockingAnyChest() const;

    void startUnlockContainer(const std::shared_ptr<data::ItemData>& chest, Handler succeeded, Handler failed);
    /// `isNow`: pay for the time that is left.
    void openUnlockedContainer(
        const ChestPtr& chest, bool isNow, platform::Callback<void(const Rewards&)> succeeded, Handler failed);

    void refresh() override;

protected:
    TimerChestsManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    void handleChests(const proto::items::getUnlockableContainersInfo_Response& info);
    void handleServerEvent(int eventId, Message* event);
    std::vector<ChestPtr>::iterator find(int artifactId);

    std::vector<ChestPtr> _timerChests;
};

} // namespace game::managers
