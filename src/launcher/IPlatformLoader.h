#pragma once

#include <string>
#include <string_view>

namespace launcher {

/// What the game may ask of the launcher that started it, for the life of the process.
class IPlatformLoader {
public:
    virtual ~IPlatformLoader() = default;

    /// Over the loading screen; with `needStartupInfo` it also asks when the servers start again.
    virtual void showError(const std::string& text, bool needStartupInfo = true) = 0;
    /// The game can be seen: the loading screen goes.
    virtual void clearDisplayList() = 0;
    /// A text that came with the program; its key when there is none.
    virtual std::string localeText(std::string_view key) const = 0;
};

} // namespace launcher
