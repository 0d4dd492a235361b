#pragma once

namespace proto {
struct Dictionary;
}
namespace proto::common {
class ArtifactInfoFull;
class UnlockableContainerInfo;
class UserInfo;
} // namespace proto::common
namespace proto::main {
class SkillCacheInfo;
}

namespace sandbox::game {

class GameServer;
struct Item;
struct Player;
struct TimerChest;

// One function a module of the protocol, each in a file of its own: it registers what the module's commands do.
void registerAuth(GameServer& server);
void registerMain(GameServer& server);
void registerServices(GameServer& server);
void registerManagers(GameServer& server);
void registerCombat(GameServer& server);
void registerRating(GameServer& server);
void registerItems(GameServer& server);

/// What everybody may know of a player.
proto::common::UserInfo userInfoOf(const Player& player);
/// What the client is told of a player's skills and level.
void fillSkills(const Player& player, proto::main::SkillCacheInfo& skills);
/// An item as the client knows it.
proto::common::ArtifactInfoFull artifactOf(const proto::Dictionary& dictionary, const Item& item);
proto::common::UnlockableContainerInfo timerChestOf(GameServer& server, const TimerChest& chest);
/// There are new dictionaries: clients take them while they run.
void announceDictionaries(GameServer& server);

inline void registerModules(GameServer& server) {
    registerAuth(server);
    registerMain(server);
    registerServices(server);
    registerManagers(server);
    registerCombat(server);
    registerRating(server);
    registerItems(server);
}

} // namespace sandbox::game
