#include "proto/services.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/modules/Modules.h"

namespace sandbox::game {

void registerServices(GameServer& server) {
    using Request = proto::services::changeUserInfo::Request;
    using Response = proto::services::changeUserInfo::Response;
    using Errors = proto::services::changeUserInfo::Errors;
    server.on<Request, Response>(proto::services::ModId::MODULE_ID, proto::services::CommandIds::CHANGE_USER_INFO,
                                 [&server](Call& call, const Request& request, Response& answer) {
                                     const auto& wished = request.user_info();
                                     Player& player = call.player;
                                     answer.mutable_user_info();
                                     if (wished.has_nick() && !server.isNickFree(wished.nick())) {
                                         answer.set_error_code(Errors::NICKNAME_ALREADY_EXISTS);
                                         return;
                                     }
                                     answer.set_error_code(0);
                                     *answer.mutable_user_info() = wished;
                                     if (wished.has_nick()) {
                                         player.nick = wished.nick();
                                         player.isNickChanged = true;
                                     }
                                     if (wished.has_cult_id())
                                         player.avatarId = player.cultId = wished.cult_id(); // Each has one look.
                                     if (wished.has_gender())
                                         player.gender = wished.gender();
                                     server.save();
                                 });
}

} // namespace sandbox::game
