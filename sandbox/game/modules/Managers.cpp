#include "proto/daily.pb.h"
#include "proto/shop.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/modules/Modules.h"

namespace sandbox::game {

namespace {

// A countdown that stands at 0 is asked again each second: what has none waits a day.
constexpr int DAY = 86'400;

} // namespace

// What every manager of the client asks at its start, answered as for a quiet day. Each moves to a file of its module
// as soon as it does more.
void registerManagers(GameServer& server) {
    server.on<NoRequest, proto::daily::checkTime::Response>(
        proto::daily::ModId::MODULE_ID, proto::daily::CommandIds::CHECK_TIME, [](Call&, const auto&, auto& answer) {
            answer.set_next_backtimer(DAY);
            answer.set_daily_reward_backtimer(DAY);
        });
    server.on<proto::shop::shopGetInfo::Request, proto::shop::shopGetInfo::Response>(
        proto::shop::ModId::MODULE_ID, proto::shop::CommandIds::SHOP_GET_INFO,
        [](Call&, const auto&, auto& answer) { answer.set_regen_backtimer(DAY); });
}

} // namespace sandbox::game
