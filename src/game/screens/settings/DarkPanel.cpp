#include "game/screens/settings/DarkPanel.h"

#include "toolkit/component/ScaleImage.h"
#include "toolkit/textures/TexturesManager.h"

namespace game::screens {

void DarkPanel::createChildren() {
    SimpleGroup::createChildren();
    const auto plate = add<toolkit::ScaleImage>(
        toolkit::TexturesManager::getInstance().getTextureFromEmbeds("backgrounds/round_quad_bg.png"));
    plate->fill();
    plate->setColor(0x1A1036);
    plate->setAlpha(0.6);
    _column = add<toolkit::VerticalGroup>(20, toolkit::HorizontalAlign::CENTER);
    _column->center();
}

void DarkPanel::initInstance() {
    SimpleGroup::initInstance();
    setSize(_panelWidth, _panelHeight);
}

} // namespace game::screens
