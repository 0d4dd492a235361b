#include "game/ui/buttons/GreenButton.h"

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

using toolkit::SimpleGroup;
using toolkit::SmartImage;

void GreenButton::createChildren() {
    StateButton::createChildren();
    const auto box = add<SimpleGroup>();
    box->setSize(100, 100);
    _bg = box->add<SmartImage>(stateTexture());
    _bg->center();
    _iconImage = box->add<GameImage>();
    _iconImage->center();
}

} // namespace game::ui
