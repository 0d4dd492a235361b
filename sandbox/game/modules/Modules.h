#pragma once

namespace sandbox::game {

class GameServer;

// One function a module of the protocol, each in a file of its own: it registers what the module's commands do.
void registerAuth(GameServer& server);
void registerMain(GameServer& server);
void registerServices(GameServer& server);
void registerManagers(GameServer& server);
void registerCombat(GameServer& server);

/// There are new dictionaries: clients take them while they run.
void announceDictionaries(GameServer& server);

inline void registerModules(GameServer& server) {
    registerAuth(server);
    registerMain(server);
    registerServices(server);
    registerManagers(server);
    registerCombat(server);
}

} // namespace sandbox::game
