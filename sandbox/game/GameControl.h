#pragma once

#include <map>
#include <string>

namespace sandbox::game {

class GameHost;
class GameServer;

/// Trouble with the game server for whoever tries the client by hand: orders come as the fields of an address.
class GameControl {
public:
    static std::string help(const GameServer& server);
    static void obey(GameServer& server, GameHost& host, const std::map<std::string, std::string>& fields);
};

} // namespace sandbox::game
