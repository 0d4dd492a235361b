#include "game/combat/players/RuneView.h"

namespace game::combat {

void RuneView::createChildren() {
    ItemSpellView::createChildren();
    add<ui::GameImage>("combat.spell.rune_active")->center().onLayer(2);
}

} // namespace game::combat
