#pragma once

#include "corelib/ServerTime.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/navigation/Turn.h"

#include <memory>
#include <vector>

namespace proto::common {
class Reward;
}
namespace proto::daily {
class SlotMachineTicketsChangedEvent;
class checkTime_Response;
class getSlotMachineInfo_Response;
class giveDailyReward_Response;
class useSlotMachine_Response;
} // namespace proto::daily
namespace proto::main::dictionaryData {
class ContinuousReward;
}

namespace game::managers {

/// What comes with the days: a gift for each day in a row, and free spins of the slot machine. The server draws and
/// pays; screens play what it says.
class SlotsManager : public GameManager {
public:
    static constexpr std::string_view DAILY_REWARDS_UPDATED = "dailyRewardsUpdated";
    /// `infoOf` the event tells it.
    static constexpr std::string_view SLOT_MACHINE_INFO_CHANGED = "slotMachineInfoChanged";
    static constexpr std::string_view USING_INFO_UPDATED = "usingInfoUpdated";
    static constexpr std::string_view JACKPOT_IS_TAKEN = "jackpotIsTaken";
    static constexpr std::string_view SPINNING_JUST_STOPPED = "spiningJustStopped";

    using Info = proto::daily::getSlotMachineInfo_Response;
    using DailyRewards = std::vector<proto::main::dictionaryData::ContinuousReward>;

    static SlotsManager& getInstance();
    static std::shared_ptr<const Info> infoOf(const platform::Event& event);

    void activate() override;

    /// Today's gift waits to be taken.
    bool hasDailyReward() const { return _hasDailyReward; }
    /// Gifts taken in this run of days: the next one's place in the list.
    int continuousTimes() const { return _continuousTimes; }
    /// Empty until it was asked for.
    const DailyRewards& dailyRewards() const { return _dailyRewards; }
    int dailyRewardBacktimer() const { return _dailyRewardBacktimer.countdown(); }
    ManagerChangesIndicator& gotDailyRewardIndicator() { return *_gotDailyRewardIndicator; }
    void updateDailyRewards();
    /// "usingInfoUpdated" tells that it has been given.
    void giveDailyReward();

    int slotMachineTicketCount() const { return _slotMachineTicketCount; }
    int nextFreeAttemptBacktimer() const { return _nextFreeAttemptBacktimer.countdown(); }
    ManagerChangesIndicator& freeAttemptsIndicator() { return *_freeAttemptsIndicator; }
    void checkTime();
    void refresh() override { checkTime(); }
    void getSlotMachineInfo();
    void getJackpotValue(platform::Callback<void(const std::vector<float>&)> callback);
    /// Where the wheels stop, and what was won; null for nothing.
    using Drawn = platform::Callback<void(const std::vector<int>& symbols, const proto::common::Reward* reward)>;
    /// One after the other.
    void useSlotMachine(Drawn drawn, Handler refused);

    /// Announcements wait while the player watches the wheels.
    bool wheelSpinningNow() const { return _isWheelSpinningNow; }
    void setWheelSpinningNow(bool isSpinning);

protected:
    SlotsManager() = default;
    void initInstance() override;
    void handleInit() override;
    void handleDeinit() override;

private:
    void handleTime(const proto::daily::checkTime_Response& answer);
    void handleDailyReward(const proto::daily::giveDailyReward_Response& answer);
    void logDailyReward() const;
    void handleTicketsChanged(const proto::daily::SlotMachineTicketsChangedEvent& event);
    void updateIndicators();
    void showDailyRewardsScreen(const navigation::Turn& turn);

    bool _hasDailyReward = false;
    bool _isGiftOffered = false; ///< Once is enough: who has closed it finds it in the shop.
    int _continuousTimes = 0;
    int _slotMachineTicketCount = 0;
    corelib::CountdownData _nextFreeAttemptBacktimer;
    corelib::CountdownData _dailyRewardBacktimer;
    bool _isSpinAwaited = false;
    bool _isWheelSpinningNow = false;
    DailyRewards _dailyRewards;
    std::shared_ptr<ManagerChangesIndicator> _freeAttemptsIndicator = platform::create<ManagerChangesIndicator>();
    std::shared_ptr<ManagerChangesIndicator> _gotDailyRewardIndicator = platform::create<ManagerChangesIndicator>();
};

} // namespace game::managers
