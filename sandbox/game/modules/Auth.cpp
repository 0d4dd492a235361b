#include "corelib/StringUtil.h"
#include "platform/Utf8.h"
#include "proto/auth.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/modules/Modules.h"

#include <map>
#include <random>

namespace sandbox::game {

namespace {

namespace auth = proto::auth;

constexpr int ACCOUNT_NOT_FOUND = -1;
constexpr int INVALID_SESSION = -4;
constexpr int ACCOUNTS_MERGED = 59; ///< The announcement's type.

std::string newKey() {
    std::random_device random;
    std::string key;
    for (int i = 0; i < 32; ++i)
        key += "0123456789abcdef"[random() % 16];
    return key;
}

void login(Call& call, Player* player, auth::LoginResponse& answer) {
    if (!player) {
        answer.set_error_code(ACCOUNT_NOT_FOUND);
        return;
    }
    if (!call.server.isSessionKnown()) { // A server that was started anew remembers players, not sessions.
        answer.set_error_code(INVALID_SESSION);
        return;
    }
    answer.set_error_code(0);
    answer.set_session_id(call.server.openSession(*player));
    answer.set_tuid("tuid-" + std::to_string(player->id));
    answer.set_user_id(player->id);
}

int registerPlayer(GameServer& server, const auth::RegisterInfo& info, std::string& key) {
    if (!isNickAdmissible(info.nick()) || !server.isNickFree(info.nick()))
        return auth::registerByDevice::Errors::NICK_INADMISSIBLE;
    Player& player = server.createPlayer();
    player.nick = info.nick();
    player.deviceKey = key = newKey();
    return player.id;
}

void suggestNicks(GameServer& server, auth::checkNick::Response& answer) {
    constexpr const char* NAMES[] = {"Wanderer", "Ember", "Rook", "Sable", "Thorn"};
    for (int number = 1; answer.suggested_nicks_size() < 3; ++number) {
        const std::string nick = NAMES[number % 5] + std::to_string(100 + number);
        if (server.isNickFree(nick))
            answer.add_suggested_nicks(nick);
    }
}

// Two accounts become one: the key that one device shows is typed in on the other.
void registerMerging(GameServer& server) {
    const auto owners = std::make_shared<std::map<std::string, int>>(); // Of keys.

    server.on<auth::generateMergeKey>([owners](Call& call, const auto&, auto& answer) {
        answer.set_merge_key(newKey().substr(0, 8));
        (*owners)[answer.merge_key()] = call.player.id;
    });
    server.on<auth::getUserIdByMergeKey>([owners](Call&, const auto& request, auto& answer) {
        const auto owner = owners->find(request.merge_key());
        answer.set_error_code(
            owner == owners->end() ? int(auth::getUserIdByMergeKey::Errors::NO_SUCH_MERGE_KEY) : owner->second);
    });
    server.on<auth::mergeTwoAccounts>([owners](Call& call, const auto& request, auto& answer) {
        using Errors = auth::mergeTwoAccounts::Errors;
        const auto owner = owners->find(request.merge_key());
        const int selected = request.selected_user_id();
        if (owner == owners->end()) {
            answer.set_error_code(Errors::NO_SUCH_MERGE_KEY);
        } else if (owner->second == call.player.id) {
            answer.set_error_code(Errors::SAME_USERS);
        } else if (selected != call.player.id && selected != owner->second) {
            answer.set_error_code(Errors::WRONG_SELECTED_USER);
        } else {
            // Both devices open the account that stays.
            Player* other = call.server.findPlayer(owner->second);
            Player& kept = selected == call.player.id ? call.player : *other;
            Player& gone = selected == call.player.id ? *other : call.player;
            kept.otherDeviceKeys.push_back(std::exchange(gone.deviceKey, ""));
            kept.otherDeviceKeys.insert(
                kept.otherDeviceKeys.end(), gone.otherDeviceKeys.begin(), gone.otherDeviceKeys.end());
            gone.otherDeviceKeys.clear();
            owners->erase(owner);
            announce(call.server, kept, {.typeId = ACCOUNTS_MERGED});
            if (gone.id != call.player.id) // Who has asked begins anew by himself.
                call.server.tell(gone.id, auth::CloseSessionEvent());
            answer.set_error_code(selected);
        }
    });
}

} // namespace

// As the dictionary has it: 3 to 16 characters. Blanks round them would make two names that look alike.
bool isNickAdmissible(const std::string& nick) {
    const auto characters = platform::fromUtf8(nick);
    const bool isText = platform::toUtf8(characters) == nick && corelib::StringUtil::trim(nick) == nick;
    return isText && characters.size() >= 3 && characters.size() <= 16;
}

void registerAuth(GameServer& server) {
    registerMerging(server);

    server.on<auth::loginByDevice, auth::LoginResponse>([](Call& call, const auto& request, auto& answer) {
        const std::string& key = request.key_string();
        login(call, call.server.findByDeviceKey(key.substr(0, key.find('|'))), answer);
    });
    server.on<auth::loginSocial, auth::LoginResponse>([](Call& call, const auto& request, auto& answer) {
        login(call, call.server.findBySocialId(request.social_id().social_account_id()), answer);
    });
    server.on<auth::checkNick>([](Call& call, const auto& request, auto& answer) {
        using Errors = auth::checkNick::Errors;
        answer.set_error_code(!isNickAdmissible(request.nick())         ? int(Errors::CENSORED)
                              : !call.server.isNickFree(request.nick()) ? int(Errors::ALREADY_EXISTS)
                                                                        : 0);
        suggestNicks(call.server, answer);
    });
    server.on<auth::registerByDevice>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(registerPlayer(call.server, request.register_info(), *answer.mutable_key_string()));
    });
    server.on<auth::registerSocial>([](Call& call, const auto& request, auto& answer) {
        std::string key;
        answer.set_error_code(registerPlayer(call.server, request.register_info(), key));
        if (Player* player = call.server.findPlayer(answer.error_code()))
            player->socialId = request.social_id().social_account_id();
    });
}

} // namespace sandbox::game
