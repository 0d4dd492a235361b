#include "game/combat/players/PlayerRunesList.h"

namespace game::combat {

std::shared_ptr<PlayerRuneView> PlayerRunesList::getRuneForEffect(int) const {
    return nullptr;
}

} // namespace game::combat
