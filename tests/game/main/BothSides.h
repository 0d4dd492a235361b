#pragma once

#include <string>

namespace sandbox::game {
class GameServer;
}

namespace tests {

/// Where the client believes something else of its player than the server knows: a line each, in words. Empty when they
/// agree.
std::string differencesBetween(sandbox::game::GameServer& server);

} // namespace tests
