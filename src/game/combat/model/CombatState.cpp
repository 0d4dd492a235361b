#include "game/combat/model/CombatState.h"

#include "corelib/Logger.h"
#include "game/core/Core.h"

namespace game::combat {

namespace {

constexpr const char* LOG_NAMES[] = {"out", "idle", "request", "matching", "preparing", "game", "result"};

} // namespace

void CombatState::setCurrentState(Id id, std::optional<Waiting> waiting) {
    corelib::Logger::logInfo(this, std::string(LOG_NAMES[_id]) + " --> " + LOG_NAMES[id]);
    _waiting = std::move(waiting);
    const Id previous = std::exchange(_id, id);
    core::Core::userState().setInCombat(id != OUT);
    if (id != previous)
        dispatchEventWith(CHANGE);
}

} // namespace game::combat
