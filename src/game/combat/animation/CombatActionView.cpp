/*
 * Moves and fades one image on the game clock, with a timer that decides what follows. show()
 * starts both; when the timer ends, handleShown() either hides the sign or sends COMPLETE and
 * leaves it standing. hide() fades the image and then removes the view, sending COMPLETE, so a
 * sign that stays sends it twice.
 */
#include "game/combat/animation/CombatActionView.h"

#include "display/Tween.h"
#include "game/ui/GameImage.h"
#include "platform/Numbers.h"

namespace game::combat {

using display::FrameClock;
using platform::toInt;

namespace {

constexpr double HIDE_SECONDS = 0.2;

} // namespace

void CombatActionView::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(0, 0);
    setTouchable(false);
}

void CombatActionView::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    _image = add<ui::GameImage>(_textureKey);
    _image->setAlpha(0);
}

void CombatActionView::show() {
    auto& clock = FrameClock::game();
    // Without this, the fade of an earlier hide() could still end in handleHidden() and take away
    // the sign just shown again.
    clock.removeTweens(_image.get());
    _showing.stop();

    _image->setAlpha(0);
    _image->setPivotX(toInt(_image->width() / 2));
    _image->setPivotY(toInt(_image->height() / 2));
    _image->setY(_motion.rise);
    clock.tween(_image, _motion.appearSeconds).fadeTo(1).moveTo(0, 0);
    // Counted from the same moment as the tween: ON_FIELD rises for 0.5 seconds, stands for 0.8
    // and is handled at 1.3.
    _showing = clock.delayCall({this, &CombatActionView::handleShown}, _motion.showSeconds);
}

display::Rectangle CombatActionView::area() const {
    // The pivot is the middle: at x 200, an image 80 wide covers 160 to 240. The rise is left out.
    return {x() - _image->pivotX(), y() - _image->pivotY(), _image->width(), _image->height()};
}

void CombatActionView::handleShown() {
    if (_stays == Stays::FOR_A_MOMENT)
        hide();
    else
        dispatchEventWith(COMPLETE);
}

void CombatActionView::hide() {
    auto& clock = FrameClock::game();
    _showing.stop();
    clock.removeTweens(_image.get());
    clock.tween(_image, HIDE_SECONDS).fadeTo(0).onComplete({this, &CombatActionView::handleHidden});
}

void CombatActionView::handleHidden() {
    removeFromParent();
    dispatchEventWith(COMPLETE);
}

} // namespace game::combat
