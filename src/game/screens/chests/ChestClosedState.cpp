#include "game/screens/chests/ChestClosedState.h"

#include "display/Tween.h"
#include "game/core/Core.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/NewItemsPresenter.h"
#include "game/screens/chests/ChestClosedBottomPanel.h"
#include "game/screens/chests/ChestStage.h"
#include "game/screens/chests/Margins.h"
#include "game/ui/header/Header.h"
#include "game/ui/rewards/ChestInfo.h"
#include "proto/common.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using display::TransitionFunctions;
using managers::TimerChestsManager;
using toolkit::ButtonComponent;
using toolkit::SimpleGroup;

namespace {

constexpr double GAP = 20;
constexpr double CHEST_BUTTON_SIZE = 500;

constexpr double LEAVE_SECONDS = 0.25;
constexpr double CHEST_WAY = 80;
constexpr double INFO_WAY = 100;

core::InputLock lockInput(bool withWaitingScreen) {
    return core::Core::game().inputLocks().lock(withWaitingScreen);
}

} // namespace

void ChestClosedState::createChildren() {
    VerticalGroup::createChildren();
    const auto upper = add<toolkit::HorizontalGroup>(0, toolkit::VerticalAlign::CENTER);
    upper->fill();
    upper->margin().setTop(ui::Header::HEIGHT);
    const auto cell = upper->add<SimpleGroup>();
    cell->fill();
    _stage = cell->add<ChestStage>(_params->itemData);
    _stage->center();
    const auto chestButton = cell->add<ButtonComponent>();
    chestButton->center();
    chestButton->setSize(CHEST_BUTTON_SIZE, CHEST_BUTTON_SIZE);
    chestButton->addEventListener(ButtonComponent::TRIGGERED, {this, &ChestClosedState::handleChestTap});
    const auto side = upper->add<SimpleGroup>(); // It stays as wide while the panel leaves.
    side->setWidth(ui::ChestInfo::WIDTH);
    side->margin().setRight(GAP);
    _info = side->add<ui::ChestInfo>(_params->itemData);

    _bottomPanel = add<ChestClosedBottomPanel>(_params->timerChestData);
    _bottomPanel->margin().setTo(GAP, GAP, 0, GAP);
    _bottomPanel->openButton()->addEventListener(ButtonComponent::TRIGGERED, {this, &ChestClosedState::handleButton});
}

void ChestClosedState::initInstance() {
    VerticalGroup::initInstance();
    fill();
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
        _inputLock = lockInput(true);
        timerChests.startUnlockContainer(
            _params->itemData, {this, &ChestClosedState::finish}, {this, &ChestClosedState::finish});
        return;
    }
    open(isWaiting());
}

void ChestClosedState::open(bool isNow) {
    if (_isOpened)
        return;
    _inputLock = lockInput(true);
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
    _inputLock.release();
    finished();
}

void ChestClosedState::handleRewards(const Rewards& rewards) {
    _isOpened = true;
    opened(rewards, _quantities);
    _patience = platform::create<toolkit::Patience>();
    _patience->start({this, &ChestClosedState::leave}); // Then it opens without springing.
    _stage->chest()->prepareToOpen({this, &ChestClosedState::springOpen}); // Still behind the waiting screen.
}

void ChestClosedState::springOpen() {
    if (!std::exchange(_patience, nullptr))
        return;
    _inputLock = lockInput(false);
    _stage->chest()->startOpenAnimation({this, &ChestClosedState::leave});
}

void ChestClosedState::leave() {
    _patience.reset();
    auto& clock = display::FrameClock::game();
    const auto fade = [&](toolkit::SmartDisplayObjectContainer& view) -> display::Tween& {
        return clock.tween(&view, LEAVE_SECONDS, TransitionFunctions::easeInOut).fadeTo(0);
    };
    fade(*_stage);
    moveMargin(*_stage, &toolkit::Borders::setTop, 0, CHEST_WAY, LEAVE_SECONDS, TransitionFunctions::easeInOut);
    fade(*_bottomPanel);
    fade(*_info).onComplete({this, &ChestClosedState::complete});
    moveMargin(*_info, &toolkit::Borders::setLeft, 0, INFO_WAY, LEAVE_SECONDS, TransitionFunctions::easeIn);
}

void ChestClosedState::complete() {
    _inputLock.release();
    hidden();
}

} // namespace game::screens
