#include "game/ui/AnimatedAvatarView.h"

#include "game/ui/GameImage.h"
#include "platform/Numbers.h"
#include "proto/dictionary/avatars.pb.h"

namespace game::ui {

using animation::AnimationManager;
using animation::AnimationPtr;
using display::Rectangle;

namespace {

constexpr int IMAGE_OFFSET_Y = 30;          // Pictures reach below the feet.
constexpr int ANIMATION_BOUNDS_OFFSET = 50; // On each side.

} // namespace

void AnimatedAvatarView::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(0, 0);
    setContentReady(false);
}

void AnimatedAvatarView::destroy() {
    clear();
    SmartDisplayObjectContainer::destroy();
}

void AnimatedAvatarView::clear() {
    _animation.reset();
    if (const auto image = std::exchange(_image, nullptr))
        image->removeFromParent(true);
}

void AnimatedAvatarView::setAvatar(AvatarPtr avatar) {
    if (!avatar || avatar == _avatar)
        return;
    clear();
    _avatar = std::move(avatar);
    if (_avatar->animation().empty()) {
        addPicture();
        return;
    }
    setContentReady(false);
    AnimationManager::getInstance().getAnimation(
        _avatar->animation(), whileAlive([this, awaited = _avatar](const AnimationPtr& animation) {
            if (awaited == _avatar)
                applyAnimation(animation);
        }));
}

void AnimatedAvatarView::applyAnimation(const AnimationPtr& animation) {
    _animation = animation;
    if (!_animation) {
        addPicture();
        return;
    }
    addChild(_animation->getView());
    _animation->start();
    rest();
    setContentReady(true);
}

void AnimatedAvatarView::addPicture() {
    _image = add<toolkit::SmartImage>(textureOfLink(_avatar->full_picture()));
    handleChildSizeChanged();
    setContentReady(true);
}

/// Some pictures learn their size only when they are in.
void AnimatedAvatarView::handleChildSizeChanged() {
    if (_image)
        _image->setPosition(-platform::toInt(_image->width() / 2), IMAGE_OFFSET_Y - AVATAR_HEIGHT);
}

void AnimatedAvatarView::playAnimationState(const std::string& state) {
    if (_animation && _animation->hasState(state))
        _animation->playState(state, {this, &AnimatedAvatarView::rest});
}

void AnimatedAvatarView::rest() {
    _animation->playState(STATE_IDLE);
}

Rectangle AnimatedAvatarView::localBounds() const {
    if (_image)
        return {_image->x(), _image->y(), _image->width(), _image->height()};
    if (!_animation)
        return {};
    return {-AVATAR_WIDTH / 2.0 - ANIMATION_BOUNDS_OFFSET, -AVATAR_HEIGHT - ANIMATION_BOUNDS_OFFSET,
        AVATAR_WIDTH + 2 * ANIMATION_BOUNDS_OFFSET, AVATAR_HEIGHT + 2 * ANIMATION_BOUNDS_OFFSET};
}

void AnimatedAvatarView::reset() {
    setPosition(0, 0);
    setScale(1);
    setAlpha(1);
}

} // namespace game::ui
