#include "proto/Dictionary.h"
#include "proto/dictionary_records.pb.h"
#include "proto/rating.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/modules/Modules.h"

namespace sandbox::game {

namespace {

namespace rating = proto::rating;

// A countdown that stands at 0 is asked again each second: what has none waits a day.
constexpr int DAY = 86'400;

int ratingOf(GameServer& server, int userId) {
    if (const Player* player = server.findPlayer(userId))
        return player->rating;
    const auto bot = server.dictionary()->botUsers.find(userId);
    return bot ? (bot->lower_bound() + bot->upper_bound()) / 2 : 0;
}

} // namespace

void registerRating(GameServer& server) {
    constexpr int MODULE = rating::ModId::MODULE_ID;
    using Ids = rating::CommandIds;
    server.on<rating::getUserRating::Request, rating::getUserRating::Response>(
        MODULE, Ids::GET_USER_RATING, [](Call& call, const auto& request, auto& answer) {
            const int userId = request.user_id() > 0 ? request.user_id() : call.player.id;
            answer.set_rating(uint32_t(ratingOf(call.server, userId)));
            answer.set_top_reduce_backtimer(DAY);
        });
    server.on<NoRequest, rating::getMiniRatingInfo::Response>(
        MODULE, Ids::GET_MINI_RATING_INFO,
        [](Call&, const auto&, auto& answer) { answer.mutable_mini_rating_info()->set_backtimer(DAY); });
    server.on<NoRequest, rating::getUnlockedRatingAchievements::Response>(MODULE, Ids::GET_UNLOCKED_RATING_ACHIEVEMENTS,
                                                                          [](Call&, const auto&, auto&) {});
}

} // namespace sandbox::game
