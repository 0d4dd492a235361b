#include "game/screens/chests/ChestClosedState.h"

#include "display/Tween.h"
#include "game/core/Core.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/NewItemsPresenter.h"
#include "game/screens/Margins.h"
#include "game/screens/chests/ChestClosedBottomPanel.h"
#include "game/screens/chests/ChestStage.h"
#include "game/ui/rewards/ChestInfo.h"
#include "proto/common.pb.h"

namespace game::screens {

using display::TransitionFunctions;
using managers::TimerChestsManager;
using toolkit::ButtonComponent;

namespace {

constexpr double CHEST_BUTTON_SIZE = 500;

constexpr double LEAVE_SECONDS = 0.25;
constexpr double CHEST_WAY = 80;
constexpr double INFO_WAY = 100;

} // namespace

void ChestClosedState::createChildren() {
    ChestFrame::createChildren();
    _stage = body()->add<ChestStage>(_params->itemData);
    _stage->center();
    const auto chestButton = body()->add<ButtonComponent>();
    chestButton->center();
    chestButton->setSize(CHEST_BUTTON_SIZE, CHEST_BUTTON_SIZE);
    chestButton->addEventListener(ButtonComponent::TRIGGERED, {this, &ChestClosedState::handleChestTap});
    side()->setWidth(ui::ChestInfo::WIDTH); // Also while the panel leaves.
    _info = side()->add<ui::ChestInfo>(_params->itemData);

    _bottomPanel = addFoot<ChestClosedBottomPanel>(_params->timerChestData);
    _bottomPanel->openButton()->addEventListener(ButtonComponent::TRIGGERED, {this, &ChestClosedState::handleButton});
    addEventListener(REMOVED_FROM_STAGE, {this, &ChestClosedState::handleGone});
}

bool ChestClosedState::isWaiting() const {
    const auto& timerChest = _params->timerChestData;
    return timerChest && (timerChest->isLocked() || timerChest->itemData()->hasContainerTimer());
}

/// What costs something or takes time is said on the button: the chest itself only opens.
void ChestClosedState::handleChestTap() {
    if (!isWaiting())
        open(false);
}

void ChestClosedState::handleButton() {
    const auto& timerChest = _params->timerChestData;
    auto& timerChests = TimerChestsManager::getInstance();
    if (isWaiting() && timerChest->isLocked() && !timerChests.isUnlockingAnyChest()) {
        _waiting.begin();
        timerChests.startUnlockContainer(
            _params->itemData, {this, &ChestClosedState::finish}, {this, &ChestClosedState::finish});
        return;
    }
    const bool isPriceSaid = !_bottomPanel->openButton()->resourcePrice().isZero();
    if (isWaiting() && !isPriceSaid && !timerChest->currentOpenPrice().isZero()) {
        finish(); // Its time has begun since the button was made, which still offers just that.
        return;
    }
    open(isWaiting());
}

void ChestClosedState::open(bool isNow) {
    if (_isOpened)
        return;
    _waiting.begin();
    auto& items = managers::ItemsManager::getInstance();
    _quantities = items.getAllItemsQuantities();
    managers::NewItemsPresenter::getInstance().startTrackingUpgrades();
    if (_params->timerChestData)
        TimerChestsManager::getInstance().openUnlockedContainer(_params->timerChestData, isNow,
            {this, &ChestClosedState::handleRewards}, {this, &ChestClosedState::finish});
    else
        items.requestOpenContainer(
            _params->itemData, {this, &ChestClosedState::handleRewards}, {this, &ChestClosedState::finish});
}

void ChestClosedState::finish() {
    _waiting.end();
    finished();
}

/// Another screen may come before the player while the chest is being opened. Nothing moves there, and nothing may keep
/// him waiting for it: he finds it open when he comes back.
void ChestClosedState::handleGone() {
    _waiting.end();
    _movingLock.release();
}

void ChestClosedState::handleRewards(const Rewards& rewards) {
    _isOpened = true;
    opened(rewards, _quantities);
    if (!stage())
        return;
    _waiting.beginForFiles({this, &ChestClosedState::leave}); // Without them it opens without springing.
    _stage->chest()->prepareToOpen({this, &ChestClosedState::springOpen});
}

void ChestClosedState::springOpen() {
    if (!_waiting)
        return; // Too late: it has opened already, or the player has gone.
    _movingLock = core::Core::game().inputLocks().lock();
    _waiting.end();
    _stage->chest()->startOpenAnimation({this, &ChestClosedState::leave});
}

void ChestClosedState::leave() {
    _movingLock = core::Core::game().inputLocks().lock();
    auto& clock = display::FrameClock::game();
    moveMargin(*_stage, &toolkit::Borders::setTop, 0, CHEST_WAY, LEAVE_SECONDS, TransitionFunctions::easeInOut)
        .fadeTo(0);
    clock.tween(_bottomPanel, LEAVE_SECONDS, TransitionFunctions::easeInOut).fadeTo(0);
    clock.tween(_info, LEAVE_SECONDS, TransitionFunctions::easeInOut)
        .fadeTo(0)
        .onComplete({this, &ChestClosedState::complete});
    moveMargin(*_info, &toolkit::Borders::setLeft, 0, INFO_WAY, LEAVE_SECONDS, TransitionFunctions::easeIn);
}

void ChestClosedState::complete() {
    _movingLock.release();
    hidden();
}

} // namespace game::screens
