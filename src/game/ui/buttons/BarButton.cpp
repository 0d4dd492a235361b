#include "game/ui/buttons/BarButton.h"

namespace game::ui {

using toolkit::Anchor;
using toolkit::HScale3Bar;
using toolkit::SimpleGroup;
using toolkit::SizeType;

void BarButton::createChildren() {
    StateButton::createChildren();
    _box = add<SimpleGroup>();
    _box->setWidth(_width);
    _bg = _box->add<HScale3Bar>(stateTexture(), -1, 1);
    _bg->setWidthType(SizeType::FILL);
    _bg->place(Anchor::CENTER, {-_rimAcross, -_rimAcross, -_rimDown, -_rimDown});
    contentGroup = _box->add<SimpleGroup>();
    contentGroup->center();
}

} // namespace game::ui
