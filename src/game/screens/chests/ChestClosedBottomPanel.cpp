#include "game/screens/chests/ChestClosedBottomPanel.h"

#include "corelib/StringUtil.h"
#include "game/data/TimeUtils.h"
#include "game/data/VideoAdPlaces.h"
#include "game/dictionary/Texts.h"
#include "game/managers/AdvertisingManager.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using data::VideoAdPlaces;
using managers::AdvertisingManager;
using toolkit::TimeController;

namespace {

constexpr double GAP = 20;
constexpr double WIDTH_BESIDE_VIDEO = 400;

} // namespace

void ChestClosedBottomPanel::createChildren() {
    HorizontalGroup::createChildren();
    setGap(GAP);
    setVAlign(toolkit::VerticalAlign::CENTER);
    _panel = add<ui::BottomTextPanel>();
    _openButton = add<ui::GreenPriceButton>();
    _openButton->setTextKey("items.open");
}

void ChestClosedBottomPanel::initInstance() {
    HorizontalGroup::initInstance();
    if (_timerChest && _timerChest->isLocked()) {
        showLocked();
    } else if (_timerChest && _timerChest->itemData()->hasContainerTimer()) {
        showUnlocking();
    } else {
        showReady();
    }
}

void ChestClosedBottomPanel::showReady() {
    AdvertisingManager::getInstance().removeEventListener(
        AdvertisingManager::EVENT_VIDEO_AD_CHANGED, {this, &ChestClosedBottomPanel::offerVideo});
    if (const auto video = std::exchange(_videoButton, nullptr))
        video->removeFromParent(true);
    _panel->setTextKey("chests.no_timer.description");
    _openButton->hidePrice();
}

/// Only one chest at a time is unlocked for nothing.
void ChestClosedBottomPanel::showLocked() {
    if (managers::TimerChestsManager::getInstance().isUnlockingAnyChest()) {
        _panel->setTextKey("chests.another_chest_opening.description");
        _openButton->showResourcePrice(_timerChest->currentOpenPrice());
        return;
    }
    _panel->setTextProvider([seconds = _timerChest->fullTimeToOpenInSeconds()] {
        return getText("chests.timer.description") + " " + data::TimeUtils::intervalToString(unsigned(seconds), true);
    });
    _openButton->setTextKey("index.chests.start_unlocked"); // It does not open yet.
    _openButton->hidePrice();
}

void ChestClosedBottomPanel::showUnlocking() {
    AdvertisingManager::getInstance().addEventListener(
        AdvertisingManager::EVENT_VIDEO_AD_CHANGED, {this, &ChestClosedBottomPanel::offerVideo});
    offerVideo();
    TimeController::addSecondsHandler({this, &ChestClosedBottomPanel::updateTimer});
    updateTimer();
}

/// It shortens the countdown.
void ChestClosedBottomPanel::offerVideo() {
    const bool isOffered = _videoButton && !_videoButton->isDisposed();
    if (isOffered || !AdvertisingManager::getInstance().canWatchVideoAtPlace(VideoAdPlaces::CHEST))
        return;
    _openButton->setContentWidth(WIDTH_BESIDE_VIDEO);
    _videoButton = platform::create<ui::VideoAdButton>(VideoAdPlaces::CHEST);
    addChildAt(_videoButton, childIndex(*_openButton));
}

void ChestClosedBottomPanel::updateTimer() {
    const int left = _timerChest->itemData()->containerTimer();
    if (left == 0) {
        TimeController::removeSecondsHandler({this, &ChestClosedBottomPanel::updateTimer});
        showReady();
        return;
    }
    _panel->setText(getText("chests.timer_opening.description") + " " + corelib::StringUtil::secondsToTimeString(left));
    _openButton->showResourcePrice(_timerChest->currentOpenPrice());
}

} // namespace game::screens
