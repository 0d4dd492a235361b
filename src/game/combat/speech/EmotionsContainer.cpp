#include "game/combat/speech/EmotionsContainer.h"

#include "game/combat/animation/CombatPoints.h"
#include "game/combat/speech/EmotionView.h"

namespace game::combat {

namespace {

const char* pointOf(bool isLeftPlayer) {
    return isLeftPlayer ? CombatPoints::LEFT_PLAYER_CENTER : CombatPoints::RIGHT_PLAYER_CENTER;
}

} // namespace

void EmotionsContainer::clear(bool isLeftPlayer) {
    clearMessages(pointOf(isLeftPlayer));
}

void EmotionsContainer::add(bool isLeftPlayer, int emotionId) {
    addMessage(pointOf(isLeftPlayer), [=] { return platform::create<EmotionView>(emotionId, isLeftPlayer); });
}

} // namespace game::combat
