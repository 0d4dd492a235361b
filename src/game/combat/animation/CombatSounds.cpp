#include "game/combat/animation/CombatSounds.h"

#include "game/audio/SoundsManager.h"

namespace game::combat {

void CombatSounds::play(const std::string& soundKey, bool /*isLeftPlayer*/) {
    if (!soundKey.empty())
        audio::SoundsManager::getInstance().playSoundEffect(soundKey);
}

} // namespace game::combat
