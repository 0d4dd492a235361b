#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/main.pb.h"
#include "proto/system.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <filesystem>

namespace sandbox::game {

namespace {

namespace main = proto::main;

void fillTriggers(const Player& player, google::protobuf::RepeatedPtrField<main::TriggerValue>& triggers) {
    for (const auto& [id, value] : player.triggers) {
        auto& trigger = *triggers.Add();
        trigger.set_trigger_id(id);
        trigger.set_value(value);
    }
}

/// Everybody has the usual look of each avatar.
void fillSkins(const proto::Dictionary& dictionary, const Player& player, main::getStartUserInfo::Response& answer) {
    for (const auto& avatar : dictionary.avatarsByCult.all()) {
        const auto found = player.wardrobes.find(avatar->cult_id());
        const Wardrobe wardrobe = found == player.wardrobes.end() ? Wardrobe() : found->second;
        auto& skin = *answer.add_skins();
        skin.set_cult_id(avatar->cult_id());
        skin.mutable_genders()->Add(wardrobe.genders.begin(), wardrobe.genders.end());
        skin.set_current_gender(wardrobe.worn);
    }
}

void fillStart(const proto::Dictionary& dictionary, const Player& player, main::getStartUserInfo::Response& answer) {
    answer.mutable_balance()->Add(player.balance.begin(), player.balance.end());
    fillTriggers(player, *answer.mutable_trigger_values());

    *answer.mutable_user_info() = userInfoOf(player);
    fillSkills(player, *answer.mutable_skill_cache_info());

    for (const auto& [id, level] : player.spells) {
        auto& spell = *answer.add_spells();
        spell.set_spell_id(id);
        spell.set_level(level);
    }
    for (const auto& [id, state] : player.medals) {
        auto& medal = *answer.add_medals();
        medal.set_medal_id(id);
        medal.set_rank_id(state.rankId);
        medal.set_reward_taken(state.isRewardTaken);
    }
    answer.mutable_content_lock()->Add(player.contentLock.begin(), player.contentLock.end());
    answer.set_nick_changed(player.isNickChanged);
    fillSkins(dictionary, player, answer);
}

/// They are made together, and new ones have a new name.
void fillFiles(const GameServer& server, google::protobuf::RepeatedPtrField<main::DictionaryFile>& files) {
    std::error_code isMissing;
    const auto madeAt = std::filesystem::last_write_time(server.options().dictionaryFile, isMissing);
    const std::string version = isMissing ? "" : "?v=" + std::to_string(madeAt.time_since_epoch().count());
    for (const auto& [title, code] : {std::pair("English", "en"), std::pair("Русский", "ru")}) {
        auto& file = *files.Add();
        file.set_title(title);
        file.set_lang_code(code);
        file.set_file_name("dictionary_" + std::string(code) + ".bin" + version);
        file.set_icon("flag_" + std::string(code));
    }
}

/// Whatever the words in the server's own file of players can say. Clients begin anew, and hear it.
void changePlayers(GameServer& server, const std::string& wish) {
    const auto change = nlohmann::json::parse(wish, nullptr, false);
    if (!change.is_object())
        return;
    for (auto& [id, player] : server.players()) {
        auto state = player.toJson();
        state.merge_patch(change);
        player = Player::fromJson(state);
        player.id = id;
    }
    proto::system::ConnectionClosedEvent event;
    event.set_disconnect_code(proto::system::DisconnectCode::DEL_SESSION);
    server.tellAll(event);
}

} // namespace

proto::common::UserInfo userInfoOf(const Player& player) {
    proto::common::UserInfo info;
    info.set_user_id(player.id);
    info.set_nick(player.nick);
    info.set_gender(player.gender);
    info.set_cult_id(player.cultId);
    info.set_avatar_id(player.avatarId);
    info.set_strength(player.level);
    info.set_rating_pvp(player.rating);
    return info;
}

void fillSkills(const Player& player, main::SkillCacheInfo& skills) {
    skills.mutable_modifiers()->mutable_mods()->Add(player.skills.begin(), player.skills.end());
    skills.set_strength(player.level);
    skills.mutable_boost_modifiers();
}

void announceDictionaries(GameServer& server) {
    main::ReloadEvent event;
    fillFiles(server, *event.mutable_dicts());
    server.tellAll(event);
}

void registerMain(GameServer& server) {
    server.on<main::getDictionaries>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        fillFiles(call.server, *answer.mutable_dicts());
    });
    server.on<main::getStartUserInfo>([](Call& call, const auto& request, auto& answer) {
        call.isAsking = true;
        const Player* other = request.user_id() > 0 ? call.server.findPlayer(request.user_id()) : &call.player;
        if (other)
            fillStart(*call.server.dictionary(), *other, answer);
    });
    server.on<main::getBalance>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        answer.mutable_balance()->Add(call.player.balance.begin(), call.player.balance.end());
    });
    server.on<main::getTriggerValues>([](Call& call, const auto& request, auto& answer) {
        call.isAsking = true;
        const Player* other = request.user_id() > 0 ? call.server.findPlayer(request.user_id()) : &call.player;
        if (other)
            fillTriggers(*other, *answer.mutable_trigger_values());
    });
    server.on<main::takeMedalReward>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(Ledger(call.server, call.player).takeMedalReward(request.medal_id()) ? 0 : -1);
    });
    server.onOrder("player", "JSON: all who play become so, e.g. {\"balance\":[0,0],\"contentLock\":[8,25,32]}",
        [&server](const auto& wish) { changePlayers(server, wish); });
}

} // namespace sandbox::game
