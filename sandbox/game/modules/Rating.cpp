#include "proto/Dictionary.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/rating.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

#include <algorithm>

namespace sandbox::game {

namespace {

namespace rating = proto::rating;

bool isTaken(const Player& player, int achievementId) {
    return std::ranges::count(player.takenAchievements, achievementId) > 0;
}

void takeAchievement(
    Call& call, const rating::takeRatingAchievementRewards::Request& request, proto::common::DefaultResponse& answer) {
    using Errors = rating::takeRatingAchievementRewards::Errors;
    const auto achievement = call.server.dictionary()->ratingAchievements.find(request.achievement_id());
    if (!achievement || achievement->rating() > call.player.bestRating) {
        answer.set_error_code(Errors::ACHIEVEMENT_NOT_FOUND);
    } else if (isTaken(call.player, request.achievement_id())) {
        answer.set_error_code(Errors::REWARD_ALREADY_TAKEN);
    } else {
        answer.set_error_code(0);
        call.player.takenAchievements.push_back(request.achievement_id());
        Ledger(call.server, call.player).give(achievement->rewards());
    }
}

} // namespace

void registerRating(GameServer& server) {
    server.on<rating::getUserRating>([](Call& call, const auto& request, auto& answer) {
        call.isAsking = true;
        const auto& leagues = call.server.world().leagues;
        answer.set_rating(unsigned(leagues.ratingOf(request.user_id() > 0 ? request.user_id() : call.player.id)));
        leagues.tellTop(call.player, answer);
    });
    server.on<rating::getMiniRatingInfo>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        call.server.world().race.tell(call.player, *answer.mutable_mini_rating_info());
    });
    server.on<rating::takeMiniRatingReward>(
        [](Call& call, const auto&, auto& answer) { call.server.world().race.giveReward(call.player, answer); });
    server.on<rating::getUnlockedRatingAchievements>([](Call& call, const auto&, auto& answer) {
        for (const auto& achievement : call.server.dictionary()->ratingAchievementsList) {
            if (achievement->rating() > call.player.bestRating)
                break;
            auto& unlocked = *answer.add_unlocked_achievements();
            unlocked.set_achievement_id(achievement->achievement_id());
            unlocked.set_rewards_taken(isTaken(call.player, achievement->achievement_id()));
        }
    });
    server.on<rating::takeRatingAchievementRewards>(takeAchievement);
    server.onOrder("rating", "NUMBER: all who play have this rating", [&server](const std::string& wish) {
        for (auto& [id, player] : server.players())
            Ledger(server, player)
                .give({proto::common::reward::Id::GIVE_RATING_POINTS, {std::atoi(wish.c_str()) - player.rating}});
    });
}

} // namespace sandbox::game
