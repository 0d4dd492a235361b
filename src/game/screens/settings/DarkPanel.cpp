#include "game/screens/settings/DarkPanel.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

void DarkPanel::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("item.slot_bg"))->fill();
    _column = add<toolkit::VerticalGroup>(20, toolkit::HorizontalAlign::CENTER);
    _column->center();
}

void DarkPanel::initInstance() {
    SimpleGroup::initInstance();
    setSize(_panelWidth, _panelHeight);
}

} // namespace game::screens
