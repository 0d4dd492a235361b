#include "game/screens/shop/ShopSlotsView.h"

#include "corelib/StringUtil.h"
#include "game/audio/SoundsManager.h"
#include "game/core/Core.h"
#include "game/data/VideoAdPlaces.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AdvertisingManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/UserManager.h"
#include "game/screens/shop/SlotsCombinationsList.h"
#include "game/ui/background/Plate.h"
#include "game/ui/header/Header.h"
#include "proto/common.pb.h"
#include "proto/daily.pb.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using audio::SoundsManager;
using data::VideoAdPlaces;
using managers::AdvertisingManager;
using managers::SlotsManager;
using managers::UserManager;
using toolkit::HorizontalAlign;
using toolkit::TimeController;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double GAP = 20;
constexpr double RIM = 24; // Of the plates, and some air.
constexpr double PLATES_GAP = 40;
constexpr double MACHINE_WIDTH = 800;
constexpr double WORDS_GAP = 10;
constexpr double WIDTH_BESIDE_VIDEO = 300;
constexpr int SLOT_MACHINE_SERVICE = 1;
constexpr double WINNER_PATIENCE = 10;

} // namespace

ShopSlotsView::ShopSlotsView() : HorizontalGroup(PLATES_GAP) {}

void ShopSlotsView::createChildren() {
    HorizontalGroup::createChildren();
    add<SlotsCombinationsList>();
    addMachine();
}

void ShopSlotsView::addMachine() {
    const auto machine = add<toolkit::SimpleGroup>();
    machine->setWidth(MACHINE_WIDTH);
    machine->fillHeight();
    ui::addPlate(*machine);
    const auto column = machine->add<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->center();

    _jackpotInfo = column->add<JackpotInfoView>();
    _wheels = column->add<WheelsView>();
    _wheels->addEventListener(WheelsView::COMPLETE, {this, &ShopSlotsView::handleWheelsRest});

    const auto spinsLine = column->add<HorizontalGroup>(WORDS_GAP, VerticalAlign::CENTER);
    _spinsText = spinsLine->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    _spinsValue = spinsLine->add<GameTextField>(BitmapTextFormats::MEDIUM_32_YELLOW);

    _buttons = column->add<HorizontalGroup>(GAP, VerticalAlign::CENTER);
    _spinButton = _buttons->add<ui::GreenPriceButton>();
    _spinButton->setTextKey("shop.slots.button");
    _spinButton->customSoundKeyWhenTriggered = "loto";
    _spinButton->addEventListener(ui::GreenPriceButton::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopImmediatePropagation();
        spin();
    }));
}

void ShopSlotsView::initInstance() {
    HorizontalGroup::initInstance();
    fillHeight();
    margin().setTo(0, 0, RIM, RIM);
    auto& slots = SlotsManager::getInstance();
    slots.addEventListener(SlotsManager::USING_INFO_UPDATED, {this, &ShopSlotsView::updatePrice});
    slots.addEventListener(SlotsManager::SLOT_MACHINE_INFO_CHANGED, {this, &ShopSlotsView::handleInfo});
    slots.addEventListener(SlotsManager::JACKPOT_IS_TAKEN, {this, &ShopSlotsView::handleJackpotTaken});
    updatePrice();
    AdvertisingManager::getInstance().addEventListener(
        AdvertisingManager::EVENT_VIDEO_AD_CHANGED, {this, &ShopSlotsView::offerVideo});
    offerVideo();
}

/// A video brings a free spin.
void ShopSlotsView::offerVideo() {
    const bool isOffered = _videoButton && !_videoButton->isDisposed();
    if (isOffered || !AdvertisingManager::getInstance().canWatchVideoAtPlace(VideoAdPlaces::SLOTS))
        return;
    _spinButton->setContentWidth(WIDTH_BESIDE_VIDEO);
    _videoButton = platform::create<ui::VideoAdButton>(VideoAdPlaces::SLOTS);
    _buttons->addChildAt(_videoButton, 0);
}

/// The player may leave while the wheels turn: what he won is his all the same.
void ShopSlotsView::destroy() {
    _waiting.end();
    _inputLock.release();
    _heldAmounts.reset();
    SlotsManager::getInstance().setWheelSpinningNow(false);
    HorizontalGroup::destroy();
}

void ShopSlotsView::updatePrice() {
    TimeController::removeSecondsHandler({this, &ShopSlotsView::updateCountdown});
    const int freeSpins = SlotsManager::getInstance().slotMachineTicketCount();
    if (freeSpins > 0) {
        _spinButton->hidePrice();
        _spinsText->setTextKey("slot_machine.slots.free_spins");
        _spinsValue->setText(std::to_string(freeSpins));
        return;
    }
    _spinButton->showResourcePrice(dic().getServicePrice(SLOT_MACHINE_SERVICE));
    _spinsText->setTextKey("slot_machine.slots.no_spins");
    TimeController::addSecondsHandler({this, &ShopSlotsView::updateCountdown});
    updateCountdown();
}

void ShopSlotsView::updateCountdown() {
    _spinsValue->setText(
        corelib::StringUtil::secondsToTimeString(SlotsManager::getInstance().nextFreeAttemptBacktimer()));
}

// --- A spin ---

void ShopSlotsView::spin() {
    _spinButton->setEnabled(false);
    _waiting.begin();
    _heldAmounts = ui::Header::holdAmounts();
    _price = _spinButton->resourcePrice();
    SlotsManager::getInstance().useSlotMachine(
        {this, &ShopSlotsView::handleDrawn}, {this, &ShopSlotsView::handleRefused});
}

void ShopSlotsView::handleDrawn(const std::vector<int>& symbols, const Reward* reward) {
    if (!_price.isZero()) {
        auto& user = UserManager::getInstance();
        user.fakeAddResources(_price, false);
        user.requestGetBalance(); // After a broken line it may have been the new one already.
    }
    _reward = reward ? std::make_shared<Reward>(*reward) : nullptr;
    _isWinnerAwaited = reward && reward->reward_id() == proto::common::reward::Id::JACKPOT;
    _jackpotInfo->setFrozen(_isWinnerAwaited);
    setTouchable(!_isWinnerAwaited);
    SlotsManager::getInstance().setWheelSpinningNow(true);
    _inputLock = core::Core::game().inputLocks().lock();
    _waiting.end();
    _wheels->showCombination(symbols);
    SoundsManager::getInstance().playSoundEffect("turn_drum");
}

void ShopSlotsView::handleRefused() {
    _heldAmounts.reset();
    updatePrice();
    _spinButton->setEnabled(true);
    _waiting.end();
}

void ShopSlotsView::handleWheelsRest() {
    auto& slots = SlotsManager::getInstance();
    slots.setWheelSpinningNow(false);
    if (std::exchange(_isInfoOld, false) || _isWinnerAwaited)
        slots.getSlotMachineInfo();
    _inputLock.release();
    if (_isWinnerAwaited)
        _winnerPatience = display::FrameClock::game().delayCall({this, &ShopSlotsView::showWonReward}, WINNER_PATIENCE);
    else
        showWonReward();
}

void ShopSlotsView::handleInfo(platform::Event& event) {
    const auto& info = *SlotsManager::infoOf(event);
    if (!_isWinnerAwaited || !info.has_last_jackpot_user() ||
        info.last_jackpot_user().user_id() != UserManager::getInstance().userId())
        return;
    _isWinnerAwaited = false;
    *_reward->mutable_params() = info.last_jackpot_value();
    if (!SlotsManager::getInstance().wheelSpinningNow()) // Else they are still to rest.
        showWonReward();
}

void ShopSlotsView::handleJackpotTaken() {
    if (SlotsManager::getInstance().wheelSpinningNow())
        _isInfoOld = true;
    else
        SlotsManager::getInstance().getSlotMachineInfo();
}

void ShopSlotsView::showWonReward() {
    _winnerPatience.stop();
    _isWinnerAwaited = false;
    updatePrice();
    _spinButton->setEnabled(true);
    setTouchable(true);
    _jackpotInfo->setFrozen(false);
    _heldAmounts.reset();
    SoundsManager::getInstance().playSoundEffect("turn_drum_jackpot");
    _jackpotInfo->showReward(_reward.get());
}

} // namespace game::screens
