#include "game/managers/SlotsManager.h"

#include "corelib/Logger.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/data/RewardsUtils.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "proto/daily.pb.h"
#include "toolkit/utils/TimeController.h"

namespace game::managers {

namespace daily = proto::daily;
using daily::EventIds;
using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;
using navigation::ScreenManager;
using navigation::ShopScreenParams;
using navigation::ShopScreenTabs;
using navigation::Turn;
using toolkit::TimeController;

namespace {

constexpr int MODULE = daily::ModId::MODULE_ID;

} // namespace

SlotsManager& SlotsManager::getInstance() {
    static const auto instance = platform::create<SlotsManager>();
    return *instance;
}

std::shared_ptr<const SlotsManager::Info> SlotsManager::infoOf(const platform::Event& event) {
    return *event.data<std::shared_ptr<const Info>>();
}

void SlotsManager::initInstance() {
    GameManager::initInstance();
    ContentLockManager::getInstance().setDailyRewardsPopup({this, &SlotsManager::showDailyRewardsScreen});
}

void SlotsManager::handleInit() {
    listenToServer(MODULE, EventIds::NEW_JACKPOT, {this, [this] { raise(JACKPOT_IS_TAKEN); }});
    listenToServer(MODULE, EventIds::SLOT_MACHINE_TICKETS_CHANGED, {this, &SlotsManager::handleTicketsChanged});
    listen(ContentLockManager::getInstance(), ContentLockManager::CONTENT_LOCKS_CHANGED,
        {this, &SlotsManager::updateIndicators});
    refresh();
}

void SlotsManager::activate() {
    updateIndicators();
}

void SlotsManager::handleDeinit() {
    _isSpinAwaited = false; // Its answer will not come any more.
    _isGiftOffered = false; // The next session offers it again.
}

// --- The time ---

void SlotsManager::checkTime() {
    ServerRequester::ask<daily::checkTime>({this, &SlotsManager::handleTime});
}

void SlotsManager::handleTime(const daily::checkTime::Response& answer) {
    _continuousTimes = answer.continuous_times();
    _slotMachineTicketCount = answer.slot_machine_ticket_count();
    _nextFreeAttemptBacktimer.setCountdown(answer.next_backtimer());
    _dailyRewardBacktimer.setCountdown(answer.daily_reward_backtimer());
    _hasDailyReward = (answer.fired_event_flags() & daily::checkTime::response::EventFlags::FLAG_DAILY_REWARD) != 0;

    corelib::Logger::logInfo(this, "Next check in " + std::to_string(answer.next_backtimer()) + " s");
    const Handler check{this, &SlotsManager::checkTime};
    TimeController::registerQuestion(check, _nextFreeAttemptBacktimer);
    if (!_hasDailyReward)
        TimeController::registerQuestion(check, _dailyRewardBacktimer);

    updateIndicators();
    completeInit();
    raise(USING_INFO_UPDATED);
    const auto& locks = ContentLockManager::getInstance();
    if (!_hasDailyReward || _isGiftOffered || locks.isLocked(ContentLockConsts::DAILY_REWARDS) ||
        locks.isLocked(ContentLockConsts::SHOP))
        return;
    _isGiftOffered = true;
    PopupWindowManager::getInstance().addPopupToQueue(
        PopupWindowTypes::TYPE_LOGIN_REWARDS, {this, &SlotsManager::showDailyRewardsScreen});
}

void SlotsManager::handleTicketsChanged(const daily::SlotMachineTicketsChangedEvent& event) {
    _slotMachineTicketCount = event.count();
    raise(USING_INFO_UPDATED);
    updateIndicators();
}

void SlotsManager::updateIndicators() {
    const auto& locks = ContentLockManager::getInstance();
    _gotDailyRewardIndicator->setChanges(_hasDailyReward && !locks.isLocked(ContentLockConsts::DAILY_REWARDS));
    _freeAttemptsIndicator->setChanges(_slotMachineTicketCount > 0 && !locks.isLocked(ContentLockConsts::SLOTS));
}

// --- A gift for each day ---

void SlotsManager::updateDailyRewards() {
    using Answer = daily::getContinuousRewards::Response;
    ServerRequester::ask<daily::getContinuousRewards>(whileAlive([this](const Answer& answer) {
        const auto& rewards = answer.continuous_rewards();
        _dailyRewards.assign(rewards.begin(), rewards.end());
        raise(DAILY_REWARDS_UPDATED);
    }));
}

void SlotsManager::giveDailyReward() {
    ServerRequester::ask<daily::giveDailyReward>({this, &SlotsManager::handleDailyReward});
}

void SlotsManager::handleDailyReward(const daily::giveDailyReward::Response& answer) {
    _hasDailyReward = _isGiftOffered = false;
    _continuousTimes = answer.continuous_times();
    _dailyRewardBacktimer.setCountdown(answer.daily_reward_backtimer());
    TimeController::registerQuestion({this, &SlotsManager::checkTime}, _dailyRewardBacktimer);
    PopupWindowManager::getInstance().removePopupFromQueue(
        PopupWindowTypes::TYPE_LOGIN_REWARDS, {this, &SlotsManager::showDailyRewardsScreen});
    logDailyReward();
    raise(USING_INFO_UPDATED);
    updateIndicators();
}

void SlotsManager::logDailyReward() const {
    corelib::Properties properties;
    const auto taken = size_t(_continuousTimes) - 1;
    if (taken < _dailyRewards.size()) { // Else the list is not here yet, or another one.
        properties.set("day", _dailyRewards[taken].time_number() + 1);
        data::RewardsUtils::getResourcesData(_dailyRewards[taken].rewards()).addToLogProperties(properties, "received");
    }
    UserProperties::sendEvent("daily", "reward taken", properties);
}

/// The next pop-up may come when the player is back: said any earlier, it would take the shop's place.
void SlotsManager::showDailyRewardsScreen(const Turn& turn) {
    const auto params = std::make_shared<ShopScreenParams>(ShopScreenTabs::LOGIN_REWARDS);
    params->openCallback = [turn] { turn.complete(); };
    ScreenManager::getInstance().openScreenByName(ScreenNames::SHOP, params);
}

// --- The slot machine ---

void SlotsManager::getSlotMachineInfo() {
    ServerRequester::ask<daily::getSlotMachineInfo>(whileAlive([this](const Info& answer) {
        raise(SLOT_MACHINE_INFO_CHANGED, std::shared_ptr<const Info>(std::make_shared<Info>(answer)));
    }));
}

void SlotsManager::getJackpotValue(platform::Callback<void(const std::vector<float>&)> callback) {
    ServerRequester::ask<daily::getJackpotValue>(
        whileAlive([callback = std::move(callback)](const daily::getJackpotValue::Response& answer) {
            callback({answer.jackpot_value().begin(), answer.jackpot_value().end()});
        }));
}

void SlotsManager::useSlotMachine(Drawn drawn, Handler refused) {
    using Answer = daily::useSlotMachine::Response;
    if (std::exchange(_isSpinAwaited, true)) { // Equal commands are carried out once: it would be no spin of its own.
        refused();
        return;
    }
    ServerRequester::ask<daily::useSlotMachine>(
        {this,
            [this, drawn = std::move(drawn)](const Answer& answer) {
                _isSpinAwaited = false;
                _slotMachineTicketCount =
                    std::max(0, _slotMachineTicketCount - 1); // The server tells only of new ones.
                drawn({answer.combination_items().begin(), answer.combination_items().end()},
                    answer.rewards().empty() ? nullptr : &answer.rewards(0));
                updateIndicators();
            }},
        {this,
            [this, refused = std::move(refused)](int errorCode) {
                _isSpinAwaited = false;
                core::GameErrorsProcessor::getInstance().checkForBillingErrors(errorCode);
                refused();
            }},
        {.isQuiet = true});
}

void SlotsManager::setWheelSpinningNow(bool isSpinning) {
    if (std::exchange(_isWheelSpinningNow, isSpinning) && !isSpinning)
        raise(SPINNING_JUST_STOPPED);
}

} // namespace game::managers
