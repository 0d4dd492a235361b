#include "game/combat/CombatView.h"

namespace game::combat {

void CombatView::createChildren() {
    SimpleGroup::createChildren();
    setSize(WIDTH, HEIGHT);
}

void CombatView::showEmotion(bool, int) {}

void CombatView::deselectSpell() {}

} // namespace game::combat
