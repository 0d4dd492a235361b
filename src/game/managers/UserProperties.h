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
    /// Something that the player did or saw, with all that is known of him. Returns what was told.
    static corelib::Properties sendEvent(
        std::string_view category, std::string_view name, const corelib::Properties& more);
};

} // namespace game::managers
