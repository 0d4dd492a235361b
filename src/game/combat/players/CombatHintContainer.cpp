#include "game/combat/players/CombatHintContainer.h"

namespace game::combat {

void CombatHintContainer::createChildren() {
    SimpleGroup::createChildren();
    _castButton = add<ui::SmallGreenTextButton>();
    _castButton->setVisible(false);
}

void CombatHintContainer::showSpellTooltip(const std::shared_ptr<SpellModel>& spellModel) {
    _spellModel = spellModel;
    dispatchEventWith(SPELL_SELECTED_EVENT);
}

void CombatHintContainer::hideSpellTooltip() {}

void CombatHintContainer::setActionsAllowed(bool) {}

void CombatHintContainer::setCanBeClosed(bool) {}

} // namespace game::combat
