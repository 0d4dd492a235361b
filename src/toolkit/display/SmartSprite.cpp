#include "toolkit/display/SmartSprite.h"

#include "display/Painter.h"

namespace toolkit {

display::DisplayObject* SmartSprite::hitTest(display::Point local, bool isForTouch) {
    return _clip.isEmpty() || _clip.contains(local) ? SmartDisplayObjectContainer::hitTest(local, isForTouch) : nullptr;
}

void SmartSprite::render(display::Painter& painter) {
    const bool isClipped = !_clip.isEmpty();
    if (isClipped)
        painter.pushClip(_clip);
    SmartDisplayObjectContainer::render(painter);
    if (isClipped)
        painter.popClip();
}

} // namespace toolkit
