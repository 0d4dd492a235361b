#include "game/screens/combat/CombatHelp.h"

#include "game/ui/GameImage.h"

namespace game::screens {

void CombatHelp::createChildren() {
    LayoutPopupContainer::createChildren();
    showBg = true;
    mainGroup->add<ui::GameImage>("combat.help.image")->center();
}

} // namespace game::screens
