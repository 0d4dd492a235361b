#include "game/combat/speech/EmotionsContainer.h"

#include "game/combat/animation/CombatPoints.h"
#include "game/combat/speech/EmotionView.h"

namespace game::combat {

void EmotionsContainer::add(bool isLeftPlayer, int emotionId) {
    addMessage(isLeftPlayer ? CombatPoints::LEFT_PLAYER_CENTER : CombatPoints::RIGHT_PLAYER_CENTER,
               [emotionId] { return platform::create<EmotionView>(emotionId); });
}

} // namespace game::combat
