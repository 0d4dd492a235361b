#pragma once

namespace game::core {

/// What this client is to the server and its services.
struct ClientPlatform {
    static constexpr int ID = 11;
    static constexpr const char* NAME = "android";
};

} // namespace game::core
