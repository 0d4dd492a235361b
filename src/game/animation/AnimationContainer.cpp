/*
 * Fills one place in a layout with an animation that is fetched on demand. play() and prepare()
 * use it at once if it is there; otherwise request() asks AnimationManager, and applyAnimation()
 * later does what was asked for in the meantime. _isPlaying keeps the wish to play while waiting,
 * and _isAwaited stops a second request for the same link. A new link drops the animation and that
 * wish, but a pending request is made again for it.
 */
#include "game/animation/AnimationContainer.h"

#include "game/animation/SkeletalAnimation.h"
#include "game/dictionary/DictionariesManager.h"
#include "platform/Numbers.h"

namespace game::animation {

using platform::Callback;
using platform::toInt;
using toolkit::HorizontalAlign;
using toolkit::VerticalAlign;

void AnimationContainer::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(0, 0); // Animations count for nothing: they change all the time, and are often larger than their place.
    setTouchable(false);
    if (!_animationKey.empty())
        setAnimationKey(_animationKey);
}

void AnimationContainer::destroy() {
    // Let go before the base class is torn down: when the last hold on it ends, the animation
    // takes its view off its parent.
    _animation.reset();
    SmartDisplayObjectContainer::destroy();
}

void AnimationContainer::setAnimationKey(const std::string& key) {
    setAnimationDicLink(dic().getAnimation(key));
}

void AnimationContainer::setAnimationDicLink(const std::string& dicLink) {
    if (dicLink == _link)
        return;
    stop();
    _animation.reset();
    // A width below 1 means not measured yet, so the new animation will be placed by its own
    // bounds.
    _bounds = {};
    _link = dicLink;
    // Whoever waits for the former one waits for this one now.
    if (std::exchange(_isAwaited, false))
        request();
}

// --- Playing ---

void AnimationContainer::prepare(Callback<void()> preparedCallback) {
    if (_animation) {
        preparedCallback();
        return;
    }
    _preparedCallback = std::move(preparedCallback);
    request();
}

void AnimationContainer::play(PlayOptions options) {
    _isPlaying = true;
    _options = std::move(options);
    if (!_options.completeCallback)
        _options.completeCallback = {this, &AnimationContainer::stop};
    if (_animation)
        addAndStart();
    else
        request();
}

void AnimationContainer::pause() {
    // While the animation is still awaited, this only takes back the wish to play: it will arrive,
    // but not start.
    if (std::exchange(_isPlaying, false) && _animation)
        _animation->stop();
}

void AnimationContainer::stop() {
    pause();
    if (_animation)
        _animation->getView()->removeFromParent();
}

void AnimationContainer::request() {
    if (isDisposed() || std::exchange(_isAwaited, true))
        return;
    setContentReady(false);
    AnimationManager::getInstance().getAnimation(
        _link, {this, [this, link = _link](const AnimationPtr& animation) { applyAnimation(link, animation); }});
}

void AnimationContainer::applyAnimation(const std::string& dicLink, const AnimationPtr& animation) {
    // The flag covers what the link can't: after a change from A to B and back to A, two answers
    // for A may come. The first is taken, and the second finds nothing awaited.
    if (dicLink != _link || !std::exchange(_isAwaited, false))
        return; // It was asked for before the link changed.
    _animation = animation;
    // Colours set before it came are applied now. The call writes to the map being walked, but
    // only to a key that exists, so the loop stays valid.
    for (const auto& [name, color] : _particlesColors)
        setParticlesColor(name, color);
    if (_isPlaying && _animation)
        addAndStart();
    setContentReady(true);
    // Emptied before the call, so that a prepare() made from inside it keeps its own callback.
    std::exchange(_preparedCallback, {})();
    // It can't be had: a state to be played once ends here, or its caller would wait for good. A
    // loop has no end to report.
    if (_isPlaying && !_animation && !_options.isLooped)
        _options.completeCallback();
}

void AnimationContainer::addAndStart() {
    if (_animation->getView()->parent() != this)
        addChild(_animation->getView());
    _animation->start();
    _animation->playState(_options.state.empty() ? _animation->firstState() : _options.state,
        _options.isLooped ? Callback<void()>() : _options.completeCallback);
    placeAnimation();
    _options.startCallback();
}

void AnimationContainer::setParticlesColor(const std::string& particlesName, uint32_t color) {
    _particlesColors[particlesName] = color;
    if (auto* skeletal = dynamic_cast<SkeletalAnimation*>(_animation.get()))
        skeletal->setParticlesColor(particlesName, color);
}

// --- Place ---

void AnimationContainer::setHAlign(HorizontalAlign align) {
    _hAlign = align;
    placeAnimation();
}

void AnimationContainer::setVAlign(VerticalAlign align) {
    _vAlign = align;
    placeAnimation();
}

void AnimationContainer::setOffsetX(double x) {
    _offset.x = x;
    placeAnimation();
}

void AnimationContainer::setOffsetY(double y) {
    _offset.y = y;
    placeAnimation();
}

void AnimationContainer::setUseAnimationBounds(bool isUsed) {
    _isPlacedByBounds = isUsed;
    placeAnimation();
}

/// Some animations begin with an empty pose: they are placed by the first one that shows anything.
void AnimationContainer::prerender() {
    if (_isPlacedByBounds && _bounds.width < 1)
        placeAnimation();
}

void AnimationContainer::placeAnimation() {
    if (!_animation)
        return;
    if (_isPlacedByBounds && _bounds.width < 1)
        _bounds = _animation->getAnimationBounds();
    display::Point anchor;
    if (_isPlacedByBounds) {
        // Moves the middle of the bounds to 0: x = -20 and width = 100 give 20 - 50 = -30, and the
        // middle at 30 lands on 0.
        anchor = {-_bounds.x - _bounds.width / 2, -_bounds.y - _bounds.height / 2};
    } else {
        const double width = sizeComponent().width();
        const double height = sizeComponent().height();
        anchor.x = _hAlign == HorizontalAlign::CENTER ? width / 2 : _hAlign == HorizontalAlign::RIGHT ? width : 0;
        anchor.y = _vAlign == VerticalAlign::CENTER ? height / 2 : _vAlign == VerticalAlign::BOTTOM ? height : 0;
    }
    _animation->getView()->setPosition(toInt(anchor.x) + _offset.x, toInt(anchor.y) + _offset.y);
}

} // namespace game::animation
