#pragma once

#include "corelib/Properties.h"
#include "platform/Callback.h"

namespace game::managers {

/// What analytics knows of the player. Each manager tells its part of it, and sends that again when it changes.
class UserProperties {
public:
    /// For the life of the process.
    static void addPart(platform::Callback<corelib::Properties()> part);
    static corelib::Properties all();

    static void send(corelib::Properties properties);
};

} // namespace game::managers
