#include "game/combat/players/LongEffectsList.h"

namespace game::combat {

std::shared_ptr<LongEffectView> LongEffectsList::getLongEffectView(int) const {
    return nullptr;
}

std::shared_ptr<LongEffectView> LongEffectsList::getLongEffectByPosition(int) const {
    return nullptr;
}

} // namespace game::combat
