#include "game/combat/speech/PointMessageView.h"

#include "display/Tween.h"

namespace game::combat {

using display::FrameClock;

void PointMessageView::open() {
    setAlpha(0);
    FrameClock::game().tween(this, FADE_SECONDS).fadeTo(1);
    if (!isTimeless())
        FrameClock::game().delayCall({this, &PointMessageView::close}, _seconds);
}

void PointMessageView::close() {
    if (std::exchange(_isClosed, true))
        return;
    FrameClock::game().removeTweens(this);
    FrameClock::game().tween(this, FADE_SECONDS).fadeTo(0).onComplete({this, [this] { dispatchEventWith(CLOSE); }});
}

} // namespace game::combat
