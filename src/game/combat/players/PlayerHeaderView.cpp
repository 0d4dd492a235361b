#include "game/combat/players/PlayerHeaderView.h"

namespace game::combat {

void PlayerHeaderView::createChildren() {
    SimpleGroup::createChildren();
    _bg = add<ui::GameImage>();
    _bg->onLayer(-1);
    _shieldView = add<ShieldView>(_isLeft);
}

void PlayerHeaderView::startGame(const std::shared_ptr<CombatGameModel>&) {}

std::shared_ptr<toolkit::SmartDisplayObjectContainer> PlayerHeaderView::getViewByUserSkill(int) const {
    return nullptr;
}

} // namespace game::combat
