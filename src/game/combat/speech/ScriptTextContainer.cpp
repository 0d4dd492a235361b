#include "game/combat/speech/ScriptTextContainer.h"

namespace game::combat {

void ScriptTextContainer::add(const std::shared_ptr<const CombatMessageDelta>&) {}

} // namespace game::combat
