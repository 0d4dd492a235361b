#include "game/combat/speech/ScriptTextContainer.h"

#include "game/combat/animation/CombatPoints.h"
#include "game/combat/speech/ScriptTextView.h"

namespace game::combat {

void ScriptTextContainer::add(const std::shared_ptr<const CombatMessageData>& message) {
    addMessage(CombatPoints::convertTargetNameToPointName(message->target, message->actorIsLeftPlayer),
        [message] { return platform::create<ScriptTextView>(*message); });
}

} // namespace game::combat
