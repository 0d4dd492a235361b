#include "game/screens/main/IndexQuestsTimer.h"

#include "corelib/StringUtil.h"
#include "game/managers/DailyQuestsManager.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using managers::DailyQuestsManager;
using toolkit::TimeController;
using ui::BitmapTextFormats;

namespace {

constexpr double WIDTH = 698, HEIGHT = 158;

} // namespace

void IndexQuestsTimer::createChildren() {
    VerticalGroup::createChildren();
    setHAlign(toolkit::HorizontalAlign::CENTER);
    setVAlign(toolkit::VerticalAlign::CENTER);
    add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT, "daily.quest.wait.msg");
    _timerText = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
}

void IndexQuestsTimer::initInstance() {
    VerticalGroup::initInstance();
    setSize(WIDTH, HEIGHT);
}

void IndexQuestsTimer::startCountdown() {
    TimeController::addSecondsHandler({this, &IndexQuestsTimer::showTime});
    showTime();
}

void IndexQuestsTimer::stopCountdown() {
    TimeController::removeSecondsHandler({this, &IndexQuestsTimer::showTime});
}

/// Nothing as long as nobody knows.
void IndexQuestsTimer::showTime() {
    const auto& countdown = DailyQuestsManager::getInstance().updateCountdown();
    _timerText->setText(countdown ? corelib::StringUtil::secondsToTimeString(countdown->countdown()) : "");
}

} // namespace game::screens
