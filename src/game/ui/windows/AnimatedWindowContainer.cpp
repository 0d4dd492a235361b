/*
 * Builds a framed panel with a close button and brings it in with a tween. The panel doesn't close
 * anything itself: it sends CLOSE and leaves the rest to its listener.
 */
#include "game/ui/windows/AnimatedWindowContainer.h"

#include "display/Tween.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::ui {

using display::FrameClock;
using toolkit::Anchor;
using toolkit::ScaleImage;
using toolkit::SimpleGroup;

void AnimatedWindowContainer::createChildren() {
    FreezableContainer::createChildren();
    mainGroup = platform::create<SimpleGroup>();
    const auto frame = mainGroup->add<ScaleImage>(textureOf("container.bg"));
    frame->fill();
    closeButton = mainGroup->add<CloseButton>();
    closeButton->place(Anchor::TOP_RIGHT, {.right = 20, .top = 20});
    // The button's own event stops here, so that listeners deal with the panel's CLOSE alone.
    closeButton->addEventListener(CloseButton::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        dispatchEventWith(CLOSE);
    }));
    setContentObject(mainGroup);
}

void AnimatedWindowContainer::show() {
    // Must come first, as the tween scales the frozen content; unfreeze() ends that state when the
    // tween completes. Meanwhile alpha goes from 0 to 1 and the scale from 0.7 to 1.
    freeze();
    setAlpha(0);
    setFrozenContentScale(0.7);
    FrameClock::application()
        .tween(this, 0.6, display::TransitionFunctions::easeOut)
        .fadeTo(1)
        .animate(&AnimatedWindowContainer::frozenContentScale, &AnimatedWindowContainer::setFrozenContentScale, 1)
        .onComplete({this, &AnimatedWindowContainer::unfreeze});
}

} // namespace game::ui
