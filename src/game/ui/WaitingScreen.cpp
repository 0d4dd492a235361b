#include "game/ui/WaitingScreen.h"

#include "game/dictionary/DictionariesManager.h"

namespace game::ui {

using toolkit::StageSizeProcessor;

void WaitingScreen::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    StageSizeProcessor::registerListener(this);
    handleStageResize(StageSizeProcessor::width(), StageSizeProcessor::height());
    animation::AnimationManager::getInstance().getAnimation(
        dictionary::dic().getAnimation("waiting_screen"), {this, &WaitingScreen::applyAnimation});
}

void WaitingScreen::destroy() {
    StageSizeProcessor::unregisterListener(this);
    _animation.reset();
    SmartDisplayObjectContainer::destroy();
}

void WaitingScreen::applyAnimation(const animation::AnimationPtr& animation) {
    _animation = animation;
    if (_isShown && !_moment.isRunning())
        start();
}

display::DisplayObject* WaitingScreen::hitTest(display::Point, bool) {
    return _isShown ? this : nullptr;
}

void WaitingScreen::show() {
    if (std::exchange(_isShown, true))
        return;
    if (isTurning())
        start(); // It is on its way out.
    else
        _moment.start(MOMENT_MILLISECONDS, {this, &WaitingScreen::start});
}

void WaitingScreen::hide() {
    if (!std::exchange(_isShown, false))
        return;
    _moment.stop();
    stop();
}

void WaitingScreen::start() {
    if (!_animation)
        return;
    addChild(_animation->getView());
    _animation->start();
    _animation->playState(STATE_IDLE);
}

void WaitingScreen::stop() {
    if (isTurning())
        _animation->playState(STATE_FINISH, {this, &WaitingScreen::handleFinished});
}

void WaitingScreen::handleFinished() {
    _animation->stop();
    _animation->getView()->removeFromParent();
}

} // namespace game::ui
