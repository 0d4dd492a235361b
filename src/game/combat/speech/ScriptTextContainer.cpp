#include "game/combat/speech/ScriptTextContainer.h"

namespace game::combat {

void ScriptTextContainer::add(const std::shared_ptr<const CombatMessageData>&) {}

} // namespace game::combat
