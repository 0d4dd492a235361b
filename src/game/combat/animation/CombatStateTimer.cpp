#include "game/combat/animation/CombatStateTimer.h"

#include "game/audio/SoundsManager.h"
#include "game/combat/animation/CombatSounds.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/RatingManager.h"
#include "platform/Numbers.h"
#include "proto/dictionary/progress.pb.h"

namespace game::combat {

using animation::AnimationManager;
using animation::AnimationPtr;
using corelib::CountdownData;
using platform::toInt;
using ui::BitmapTextFormats;

namespace {

constexpr const char* ANIMATION = "combat.wait_indicator";
/// The middle of the plate on which both appear.
constexpr double CENTER_Y = 50;
constexpr double WAITING_SCALE = 0.75;
constexpr double TEXT_SCALE = 0.62;
constexpr const char* COUNTDOWN_SOUND = "countdown";
constexpr int NO_HINT = 1'000'000;

/// Leagues of beginners wait less. Without a league no move is shown.
int secondsUntilHint() {
    const auto rank = managers::RatingManager::getInstance().userRank();
    return rank ? rank->hint_timer() : NO_HINT;
}

} // namespace

void CombatStateTimer::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(0, 0);
    setTouchable(false);
    if (const auto link = dic().getAnimation(ANIMATION); !link.empty())
        AnimationManager::getInstance().getAnimation(link, {this, &CombatStateTimer::applyAnimation});
}

void CombatStateTimer::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    _plate = add<ui::GameImage>("combat.timer_bg");
    _plate->setPosition(-toInt(_plate->width() / 2), CENTER_Y - toInt(_plate->height() / 2));
    _timeText = add<ui::GameTextField>(BitmapTextFormats::TURN_COUNTER);
    _timeText->setScale(TEXT_SCALE);
    hide();
}

void CombatStateTimer::destroy() {
    stopTime();
    _waitingAnimation.reset();
    SmartDisplayObjectContainer::destroy();
}

void CombatStateTimer::applyAnimation(const AnimationPtr& animation) {
    _waitingAnimation = animation;
    if (!_isActive)
        showWaiting();
}

void CombatStateTimer::setActiveState(bool leftPlayerTurn, const CountdownData& timeLeft) {
    hide();
    _isActive = true;
    _timeLeft = timeLeft;
    _hintSecond = leftPlayerTurn ? timeLeft.countdown() - secondsUntilHint() : 0;
    _plate->setVisible(true);
    _timeText->setVisible(true);
    _shownSeconds = -1;
    addEventListener(ENTER_FRAME, {this, &CombatStateTimer::showTime}); // Right with the first frame after any break.
    showTime();
}

void CombatStateTimer::setInactiveState() {
    if (!std::exchange(_isActive, false))
        return;
    hide();
    showWaiting();
}

void CombatStateTimer::hide() {
    _plate->setVisible(false);
    _timeText->setVisible(false);
    stopTime();
    if (_waitingAnimation) {
        _waitingAnimation->stop();
        _waitingAnimation->getView()->removeFromParent();
    }
}

void CombatStateTimer::showTime() {
    const int seconds = _timeLeft.countdown();
    if (std::exchange(_shownSeconds, seconds) == seconds)
        return;
    // The picture may have stood still over the very second.
    if (seconds > 0 && seconds <= _hintSecond) {
        _hintSecond = 0;
        dispatchEventWith(LITTLE_TIME_LEFT);
        CombatSounds::play(COUNTDOWN_SOUND);
        _isSounding = true;
    }
    _timeText->setText(std::to_string(seconds));
    _timeText->setPosition(-toInt(_timeText->width() / 2), CENTER_Y - toInt(_timeText->height() / 2));
}

void CombatStateTimer::stopTime() {
    removeEventListener(ENTER_FRAME, {this, &CombatStateTimer::showTime});
    if (std::exchange(_isSounding, false))
        audio::SoundsManager::getInstance().stopSoundEffect(COUNTDOWN_SOUND);
}

void CombatStateTimer::showWaiting() {
    if (!_waitingAnimation)
        return;
    _plate->setVisible(true);
    const auto view = _waitingAnimation->getView();
    view->setPosition(0, CENTER_Y);
    view->setScale(WAITING_SCALE);
    addChild(view);
    _waitingAnimation->start();
    _waitingAnimation->playState("wait_start", {this, [this] { _waitingAnimation->playState("wait_loop"); }});
}

} // namespace game::combat
