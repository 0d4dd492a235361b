#include "game/combat/animation/CombatStateTimer.h"

#include "game/audio/SoundsManager.h"
#include "game/combat/animation/CombatSounds.h"
#include "game/dictionary/DictionariesManager.h"

namespace game::combat {

using animation::AnimationManager;
using animation::AnimationPtr;
using corelib::CountdownData;
using display::FrameClock;
using ui::BitmapTextFormats;

namespace {

constexpr const char* ANIMATION = "combat.wait_indicator";
constexpr int ANIMATION_Y = 75;
constexpr int TEXT_Y = 40;
constexpr int TEXT_WIDTH = 200;
constexpr const char* COUNTDOWN_SOUND = "countdown";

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
    _timeText = add<ui::GameTextField>(BitmapTextFormats::TURN_COUNTER);
    _timeText->setWidth(TEXT_WIDTH);
    _timeText->setPosition(-TEXT_WIDTH / 2.0, TEXT_Y);
    _timeText->setVisible(false);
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
    _isActive = true;
    _timeLeft = timeLeft;
    hideWaiting();
    stopTime();
    _hintSecond = 0;
    (void)leftPlayerTurn;
    _timeText->setVisible(true);
    _ticking = FrameClock::game().repeatCall({this, &CombatStateTimer::showTime}, 1);
    showTime();
}

void CombatStateTimer::setInactiveState() {
    if (!std::exchange(_isActive, false))
        return;
    _timeText->setVisible(false);
    stopTime();
    showWaiting();
}

void CombatStateTimer::hide() {
    _timeText->setVisible(false);
    stopTime();
    hideWaiting();
}

void CombatStateTimer::showTime() {
    const int seconds = _timeLeft.countdown();
    // The picture may have stood still over the very second.
    if (seconds > 0 && seconds <= _hintSecond) {
        _hintSecond = 0;
        dispatchEventWith(LITTLE_TIME_LEFT);
        CombatSounds::play(COUNTDOWN_SOUND);
    }
    if (seconds == 0)
        _ticking.stop();
    _timeText->setText(std::to_string(seconds));
}

void CombatStateTimer::stopTime() {
    if (_ticking.isRunning())
        audio::SoundsManager::getInstance().stopSoundEffect(COUNTDOWN_SOUND);
    _ticking.stop();
}

void CombatStateTimer::showWaiting() {
    if (!_waitingAnimation)
        return;
    const auto view = _waitingAnimation->getView();
    view->setPosition(0, ANIMATION_Y);
    addChild(view);
    _waitingAnimation->start();
    _waitingAnimation->playState("wait_start", {this, [this] { _waitingAnimation->playState("wait_loop"); }});
}

void CombatStateTimer::hideWaiting() {
    if (!_waitingAnimation)
        return;
    _waitingAnimation->stop();
    _waitingAnimation->getView()->removeFromParent();
}

} // namespace game::combat
