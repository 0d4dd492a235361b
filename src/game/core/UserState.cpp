#include "game/core/UserState.h"

#include "corelib/Logger.h"

namespace game::core {

std::string UserState::text() const {
    std::string all;
    const auto add = [&all](bool is, const char* name) {
        if (is)
            all += (all.empty() ? "" : ", ") + std::string(name);
    };
    add(_isInitializing, "initializing");
    add(_isInIntro, "inIntro");
    add(_isInCombat, "inCombat");
    return all.empty() ? "idle" : all;
}

void UserState::set(bool& flag, bool value) {
    if (std::exchange(flag, value) == value)
        return;
    corelib::Logger::logInfo(this, text());
    dispatchEventWith(CHANGE);
}

} // namespace game::core
