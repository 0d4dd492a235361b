#include "game/combat/field/HintPointerTap.h"

namespace game::combat {

void HintPointerTap::startAnimationObject(const display::DisplayObject& object, bool flipY) {
    startAnimation(
        object.localToGlobal({object.width() / object.scaleX() / 2, object.height() / object.scaleY() / 2}), flipY);
}

void HintPointerTap::startAnimation(display::Point globalPoint, bool flipY) {
    show(globalPoint, flipY);
    press();
}

void HintPointerTap::press() {
    finger()->play({.state = "point_down", .completeCallback = {this, &HintPointerTap::lift}});
}

void HintPointerTap::lift() {
    finger()->play({.state = "point_up", .completeCallback = {this, &HintPointerTap::press}});
}

} // namespace game::combat
