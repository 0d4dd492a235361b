#pragma once

#include "corelib/console/Console.h"

namespace corelib {

/// The command "debug": targets that parts of the client offer for trying things out, as "debug fps on".
class DebugCommand {
public:
    static void registerCallback(const std::string& target, Console::Command callback);
    /// A switch: takes 1, on, true, enable or 0, off, false, disable.
    static void registerBooleanCallback(const std::string& target, platform::Callback<void(bool isOn)> callback);
    static void unregisterTargetCallback(const std::string& target);
};

} // namespace corelib
