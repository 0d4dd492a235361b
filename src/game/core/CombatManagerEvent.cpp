#include "game/core/CombatManagerEvent.h"

namespace game::core {

platform::EventDispatcher& CombatManagerEvent::dispatcher() {
    static const auto instance = platform::create<platform::EventDispatcher>();
    return *instance;
}

} // namespace game::core
