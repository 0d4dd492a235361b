#include "game/combat/field/CombatField.h"

namespace game::combat {

void CombatField::addFieldAction(FieldActionData) {}

void CombatField::setActive(bool) {}

void CombatField::showHint() {}

void CombatField::setPossibleRegion(Position, Position) {}

void CombatField::resetPossibleRegion() {}

} // namespace game::combat
