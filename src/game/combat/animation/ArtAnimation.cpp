/*
 * Plays one loaded animation once both show() and the load callback have come, in either order.
 * Each sets its own state and then calls playWhenReady(), which starts the animation or, if
 * loading gave nothing, calls handleMissing(). An "action" event sends COMPLETE early; the end of
 * the state sends it again through complete().
 */
#include "game/combat/animation/ArtAnimation.h"

#include "corelib/Logger.h"

namespace game::combat {

using animation::AnimationManager;
using animation::AnimationPtr;
using corelib::Logger;

namespace {

constexpr std::string_view ACTION_EVENT = "action";

} // namespace

void ArtAnimation::initInstance() {
    CombatAnimation::initInstance();
    setScaleX(_alignLeft ? 1 : -1);
    AnimationManager::getInstance().getAnimation(_animationDicLink, {this, &ArtAnimation::applyAnimation});
}

void ArtAnimation::destroy() {
    _animation.reset();
    CombatAnimation::destroy();
}

void ArtAnimation::applyAnimation(const AnimationPtr& animation) {
    _animation = animation;
    // Kept apart from _animation, because a null pointer there also means that loading still goes
    // on.
    _isMissing = !animation;
    if (_animation)
        addChild(_animation->getView());
    playWhenReady();
}

void ArtAnimation::show() {
    _isShown = true;
    playWhenReady();
}

void ArtAnimation::playWhenReady() {
    if (!_isShown || _isPlaying || isDisposed())
        return;
    if (_isMissing) {
        handleMissing();
    } else if (_animation) {
        // Not set back here, so a second show() does not start the animation again.
        _isPlaying = true;
        play();
    }
}

void ArtAnimation::play() {
    _animation->setEventCallback({this, &ArtAnimation::handleAnimationEvent});
    _animation->start();
    _animation->playState(_animation->firstState(), {this, &ArtAnimation::complete});
}

void ArtAnimation::handleAnimationEvent(const std::string& eventName) {
    if (eventName != ACTION_EVENT) {
        Logger::logInfo(this, "animationEventHandler() animationId: " + _animation->id() + ", eventName: " + eventName);
        return;
    }
    // Unset first, so that a second "action" event on the time line does not send COMPLETE again.
    _animation->unsetEventCallback();
    dispatchEventWith(COMPLETE);
}

display::Rectangle ArtAnimation::getAnimationBounds() const {
    if (!_animation)
        return {};
    auto bounds = _animation->getAnimationBounds();
    // Mirroring swaps the edges: bounds from x 10 to 40 are seen from -40 to -10, so the new left
    // edge is the old right one negated.
    if (!_alignLeft)
        bounds.x = -bounds.right();
    return bounds;
}

} // namespace game::combat
