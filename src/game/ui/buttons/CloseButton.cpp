#include "game/ui/buttons/CloseButton.h"

namespace game::ui {

using toolkit::SmartImage;

void CloseButton::createChildren() {
    StateButton::createChildren();
    _bg = add<SmartImage>(stateTexture());
}

} // namespace game::ui
