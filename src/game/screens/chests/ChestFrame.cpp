#include "game/screens/chests/ChestFrame.h"

#include "game/ui/header/Header.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

void ChestFrame::createChildren() {
    VerticalGroup::createChildren();
    const auto upper = add<toolkit::HorizontalGroup>(0, toolkit::VerticalAlign::CENTER);
    upper->fill();
    upper->margin().setTop(ui::Header::HEIGHT);
    _body = upper->add<toolkit::SimpleGroup>();
    _body->fill();
    _side = upper->add<toolkit::SimpleGroup>();
    _side->margin().setRight(GAP);
}

void ChestFrame::initInstance() {
    VerticalGroup::initInstance();
    fill();
}

} // namespace game::screens
