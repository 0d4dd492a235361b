#include "game/navigation/IPlayerWindows.h"

#include "platform/Error.h"

namespace game::navigation {

namespace {

IPlayerWindows* instance = nullptr;

} // namespace

IPlayerWindows::IPlayerWindows() {
    instance = this;
}

IPlayerWindows::~IPlayerWindows() {
    if (instance == this)
        instance = nullptr;
}

IPlayerWindows& IPlayerWindows::getInstance() {
    if (!instance)
        throw platform::Error("Nobody shows the player's windows");
    return *instance;
}

} // namespace game::navigation
