#include "game/combat/speech/EmotionsContainer.h"

namespace game::combat {

void EmotionsContainer::add(bool, int) {}

} // namespace game::combat
