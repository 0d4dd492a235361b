#include "game/combat/speech/SpeechBubbleContainer.h"

namespace game::combat {

void SpeechBubbleContainer::add(const std::shared_ptr<const CombatMessageData>&) {}

} // namespace game::combat
