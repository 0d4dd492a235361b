#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/main.pb.h"
#include "proto/services.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>

namespace sandbox::game {

namespace {

using Request = proto::services::changeUserInfo::Request;
using Response = proto::services::changeUserInfo::Response;

/// A look belongs to its avatar: with another avatar comes the one that was worn last.
int changeLook(GameServer& server, Player& player, const proto::services::UserInfo& wished) {
    using Errors = proto::services::changeUserInfo::Errors;
    const int cultId = wished.has_cult_id() ? wished.cult_id() : player.cultId;
    auto& wardrobe = player.wardrobes[cultId];
    const int gender = wished.has_gender() ? wished.gender() : wardrobe.worn;
    const auto dictionary = server.dictionary();
    const auto avatar = gender == 0 ? dictionary->avatarsByCult.find(cultId)
                                    : dictionary->avatarsByCultAndGender.find({cultId, gender});
    if (!avatar)
        return gender == 0 ? Errors::CULT_UNPLATABLE : Errors::NO_SUCH_GENDER;
    if (std::ranges::count(wardrobe.genders, gender) == 0)
        return Errors::NOT_ALLOWED;
    wardrobe.worn = gender;
    player.cultId = cultId;
    player.gender = gender;
    player.avatarId = avatar->avatar_id();
    proto::main::AppearanceChangedEvent event;
    event.set_avatar_id(player.avatarId);
    server.tell(player.id, event);
    return 0;
}

void changeUserInfo(Call& call, const Request& request, Response& answer) {
    const auto& wished = request.user_info();
    Player& player = call.player;
    answer.mutable_user_info();
    if (wished.has_nick() && (!isNickAdmissible(wished.nick()) || !call.server.isNickFree(wished.nick()))) {
        using Errors = proto::services::changeUserInfo::Errors;
        answer.set_error_code(
            isNickAdmissible(wished.nick()) ? Errors::NICKNAME_ALREADY_EXISTS : Errors::RESTRICTIONS_NO_SATISFIED);
        return;
    }
    if (wished.has_cult_id() || wished.has_gender()) {
        answer.set_error_code(changeLook(call.server, player, wished));
        if (answer.error_code() != 0)
            return;
        answer.mutable_user_info()->set_cult_id(player.cultId);
        answer.mutable_user_info()->set_gender(player.gender);
    }
    if (wished.has_nick()) {
        constexpr int NEW_NAME = 2;
        const auto service = call.server.dictionary()->services.find(NEW_NAME);
        if (player.isNickChanged && service) // The first one is free.
            answer.set_error_code(Ledger(call.server, player).charge(service->price()));
        if (answer.error_code() != 0)
            return;
        player.nick = wished.nick();
        player.isNickChanged = true;
        answer.mutable_user_info()->set_nick(player.nick);
    }
}

} // namespace

void registerServices(GameServer& server) {
    server.on<proto::services::changeUserInfo>(changeUserInfo);
}

} // namespace sandbox::game
