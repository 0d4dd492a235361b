#pragma once

#include <string>

namespace launcher {

/// The game's web host, which the client knows before it has a configuration.
class WebHost {
public:
    /// With a random "r" in the query, so that nothing kept on the way answers.
    static std::string address(const std::string& path);
    /// As it stands, for forms.
    static std::string plainAddress(const std::string& path);
};

} // namespace launcher
