#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <map>
#include <string>

namespace proto {
struct Dictionary;
}
namespace proto::common {
class ArtifactInfoFull;
class Reward;
class UnlockableContainerInfo;
class UserInfo;
} // namespace proto::common
namespace proto::main {
class SkillCacheInfo;
}

namespace sandbox::game {

class GameServer;
struct Item;
struct Announcement;
struct Player;
struct TimerChest;

// One function a subject, each in a file of its own: it registers what its commands do. Large modules of the protocol
// have several.
void registerAuth(GameServer& server);
void registerMain(GameServer& server);
void registerServices(GameServer& server);
void registerCombat(GameServer& server);
void registerRating(GameServer& server);
void registerChests(GameServer& server);
void registerItems(GameServer& server);
void registerTournaments(GameServer& server);
void registerEvents(GameServer& server);
void registerNews(GameServer& server);
void registerQuests(GameServer& server);
void registerShop(GameServer& server);
void registerOffers(GameServer& server);
void registerDaily(GameServer& server);

/// Whether a player may be called so.
bool isNickAdmissible(const std::string& nick);
/// What everybody may know of a player.
proto::common::UserInfo userInfoOf(const Player& player);
/// What the client is told of a player's skills and level.
void fillSkills(const Player& player, proto::main::SkillCacheInfo& skills);
/// An item as the client knows it.
proto::common::ArtifactInfoFull artifactOf(const proto::Dictionary& dictionary, const Item& item);
proto::common::UnlockableContainerInfo timerChestOf(GameServer& server, const TimerChest& chest);
/// A duel is over: the player's pet is hungrier, and what he has drunk is gone from his belt. Says how many by artikul.
void tireThings(GameServer& server, Player& player, std::map<int, int> drunk);
/// Tells the player of something that has happened. What comes with it he gets when he looks at it.
void announce(GameServer& server, Player& player, Announcement announcement,
    const google::protobuf::RepeatedPtrField<proto::common::Reward>& rewards = {});
/// The adverts' network tells who ("user") has watched a video, and where in the game ("place").
void rewardVideo(GameServer& server, const std::map<std::string, std::string>& fields);
/// What a player of this level may be interested in. Who has not won in the arena yet is not asked for money.
void offerForLevel(GameServer& server, Player& player, int level);
/// Somebody ("userId") has paid in the store, and shows the "receipt". Answers "success" when the store may forget it:
/// the player has got what he paid for, now or before.
std::string acceptReceipt(GameServer& server, const std::map<std::string, std::string>& fields);
/// There are new dictionaries: clients take them while they run.
void announceDictionaries(GameServer& server);

inline void registerModules(GameServer& server) {
    registerAuth(server);
    registerMain(server);
    registerServices(server);
    registerCombat(server);
    registerRating(server);
    registerChests(server);
    registerItems(server);
    registerTournaments(server);
    registerEvents(server);
    registerNews(server);
    registerQuests(server);
    registerShop(server);
    registerOffers(server);
    registerDaily(server);
}

} // namespace sandbox::game
