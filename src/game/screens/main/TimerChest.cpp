#include "game/screens/main/TimerChest.h"

#include "corelib/Logger.h"
#include "game/data/TimeUtils.h"
#include "game/managers/NewItemsPresenter.h"
#include "proto/Codec.h"
#include "proto/common.pb.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/utils/TimeController.h"

#include <cmath>
#include <numbers>

namespace game::screens {

using toolkit::Anchor;
using toolkit::TimeController;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double WIDTH = 220, HEIGHT = 270;
constexpr double PICTURE_SIZE = 150;
constexpr double TEXT_WIDTH = WIDTH - 20;
constexpr double JUMP_HEIGHT = 20;

std::string timeText(int seconds) {
    return data::TimeUtils::secondsToTimeString(seconds, false);
}

} // namespace

void TimerChest::createChildren() {
    PlainButton::createChildren();
    const auto box = add<toolkit::SimpleGroup>();
    box->setSize(WIDTH, HEIGHT);
    _background = box->add<ui::GameImage>("index.chests.bg_empty");
    _background->center();

    _content = box->add<toolkit::SimpleGroup>();
    _content->fill();
    _picture = _content->add<ui::RecordImage>("", PICTURE_SIZE);
    _picture->place(Anchor::CENTER, {.bottom = 6});

    _timerRow = _content->add<toolkit::HorizontalGroup>(4, VerticalAlign::CENTER);
    _timerRow->place(Anchor::TOP, {.top = 18});
    _timerIcon = _timerRow->add<ui::GameImage>("index.chests.timer_icon");
    _timerText = _timerRow->add<GameTextField>(BitmapTextFormats::MEDIUM_28_GRADIENT);

    _topText = _content->add<GameTextField>(BitmapTextFormats::MEDIUM_21_WHITE, "index.chests.open_now");
    _topText->place(Anchor::BOTTOM, {.bottom = 52});
    _bottomText = _content->add<ui::AutoFitTextField>(TEXT_WIDTH, BitmapTextFormats::MEDIUM_30_GRADIENT);
    _bottomText->place(Anchor::BOTTOM, {.bottom = 16});
    _openPrice = _content->add<ui::ResourcesView>(BitmapTextFormats::MEDIUM_30_GRADIENT);
    _openPrice->place(Anchor::BOTTOM, {.bottom = 14});
}

void TimerChest::initInstance() {
    PlainButton::initInstance();
    update();
}

void TimerChest::setChest(const ChestPtr& chest) {
    _chest = chest;
    update();
}

void TimerChest::update() {
    TimeController::removeSecondsHandler({this, &TimerChest::updateTimer});
    _needAnimation = false;
    setPivotY(0);
    setEnabled(_chest != nullptr);
    _content->setVisible(_chest != nullptr);
    if (!_chest) {
        _background->setTextureKey("index.chests.bg_empty");
        logState("empty.");
        return;
    }
    const std::string record = ", Artifact: " + proto::Codec::toText(*_chest->itemData()->artifactInfo());
    _picture->setLink(_chest->itemData()->artikulDic()->container().picture());
    _timerRow->setVisible(true);
    _timerIcon->setVisible(false);
    _topText->setVisible(false);
    _bottomText->setVisible(false);
    _openPrice->setVisible(false);
    if (_chest->isLocked()) {
        showLocked();
        logState("closed" + record);
    } else if (_chest->itemData()->hasContainerTimer()) {
        _background->setTextureKey("index.chests.bg_opening");
        _timerIcon->setVisible(true);
        logState("opening with timer" + record);
        showBottomText("index.chests.reduce_time");
        TimeController::addSecondsHandler({this, &TimerChest::updateTimer});
        updateTimer();
    } else {
        _background->setTextureKey("index.chests.bg_opened");
        _timerRow->setVisible(false);
        logState("ready to open" + record);
        showBottomText("index.chests.button_opened");
        _needAnimation = true;
    }
}

/// Only one at a time is unlocked for nothing.
void TimerChest::showLocked() {
    _background->setTextureKey("index.chests.bg_closed");
    _timerText->setText(timeText(_chest->fullTimeToOpenInSeconds()));
    if (managers::TimerChestsManager::getInstance().isUnlockingAnyChest()) {
        _topText->setVisible(true);
        _openPrice->setResources(_chest->currentOpenPrice());
        _openPrice->setVisible(true);
    } else {
        showBottomText("index.chests.start_unlocked");
        _needAnimation = true;
    }
}

void TimerChest::showBottomText(const std::string& key) {
    _bottomText->setTextKey(key);
    _bottomText->setVisible(true);
}

/// The panel is drawn anew at every occasion: what has changed is worth a line.
void TimerChest::logState(const std::string& state) {
    if (std::exchange(_loggedState, state) != state)
        corelib::Logger::logInfo(this, "Changed timer chest view state. State: " + state);
}

void TimerChest::updateTimer() {
    const int seconds = _chest->itemData()->containerTimer();
    if (seconds == 0)
        update();
    else
        _timerText->setText(timeText(seconds));
}

void TimerChest::animate(double progress) {
    if (_needAnimation) // Without a new layout for each frame.
        setPivotY(JUMP_HEIGHT * std::sin(std::numbers::pi * progress));
}

void TimerChest::handleTriggered() {
    PlainButton::handleTriggered();
    managers::NewItemsPresenter::getInstance().openContainerWindow(_chest->itemData(), _chest);
}

} // namespace game::screens
