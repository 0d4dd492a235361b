#include "game/combat/speech/SpeechBubbleContainer.h"

#include "game/combat/animation/CombatPoints.h"
#include "game/combat/speech/SpeechBubbleView.h"

namespace game::combat {

void SpeechBubbleContainer::add(const std::shared_ptr<const CombatMessageData>& message) {
    const auto pointName = CombatPoints::convertTargetNameToPointName(message->target, message->actorIsLeftPlayer);
    if (message->isBreaker())
        clearMessages(pointName);
    else
        addMessage(pointName, [message] { return platform::create<SpeechBubbleView>(*message); });
}

PointMessagesLayer::Stands SpeechBubbleContainer::place(const std::string& pointName) const {
    if (pointName == CombatPoints::FIELD)
        return Stands::ON;
    const bool isShield =
        pointName == CombatPoints::LEFT_PLAYER_SHIELD || pointName == CombatPoints::RIGHT_PLAYER_SHIELD;
    return isShield ? Stands::BELOW : Stands::ABOVE;
}

} // namespace game::combat
