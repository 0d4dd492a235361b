#pragma once

namespace proto::common {
class UserInfo;
}
namespace proto::main {
class SkillCacheInfo;
}

namespace sandbox::game {

class GameServer;
struct Player;

// One function a module of the protocol, each in a file of its own: it registers what the module's commands do.
void registerAuth(GameServer& server);
void registerMain(GameServer& server);
void registerServices(GameServer& server);
void registerManagers(GameServer& server);
void registerCombat(GameServer& server);
void registerRating(GameServer& server);

/// What everybody may know of a player.
proto::common::UserInfo userInfoOf(const Player& player);
/// What the client is told of a player's skills and level.
void fillSkills(const Player& player, proto::main::SkillCacheInfo& skills);
/// There are new dictionaries: clients take them while they run.
void announceDictionaries(GameServer& server);

inline void registerModules(GameServer& server) {
    registerAuth(server);
    registerMain(server);
    registerServices(server);
    registerManagers(server);
    registerCombat(server);
    registerRating(server);
}

} // namespace sandbox::game
