#include "sandbox/game/world/Race.h"

#include "proto/Dictionary.h"
#include "proto/dictionary/progress.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"

#include <algorithm>

namespace sandbox::game {

namespace {

constexpr int CONTENT_LOCK = 35;
constexpr int POINTS_OF_RIVAL = 12; ///< For a victory, with the defeats on the way to it.

} // namespace

void Race::goOn() {
    if (_season.goOn() && !_season.isRunning())
        finish();
}

void Race::finish() {
    int place = 0;
    for (const auto& each : standings()) {
        ++place;
        if (Player* player = _server.findPlayer(each.user_id()))
            player->race = {.finishedPlace = place, .finishedPoints = each.points()};
    }
}

int Race::tierOf(const Player& player) const {
    for (const auto& tier : _server.dictionary()->miniRatings.all())
        if (player.rating >= tier->rating_min() && player.rating <= tier->rating_max())
            return tier->tier_id();
    return 0;
}

void Race::countDuel(Player& player, bool isWinner) {
    const auto tier = _server.dictionary()->miniRatings.find(tierOf(player));
    if (!_season.isRunning() || !tier || std::ranges::count(player.contentLock, CONTENT_LOCK) > 0)
        return;
    player.race.isIn = true;
    player.race.points += isWinner ? tier->win_points() : tier->lose_points();
}

Race::Standings Race::standings() const {
    Standings all;
    const auto add = [&all](int id, const std::string& nick, int points) {
        auto& one = all.emplace_back();
        one.set_user_id(id);
        one.set_nick(nick);
        one.set_points(points);
    };
    const double days = DAYS * _season.share();
    for (const auto& rival : _rivals.all())
        if (takesPart(rival))
            add(rival.id, rival.nick, int(rival.eagerness * days) * POINTS_OF_RIVAL);
    for (const auto& [id, player] : _server.players())
        if (player.race.isIn)
            add(id, player.nick, player.race.points);
    std::ranges::stable_sort(all, std::ranges::greater(), &proto::rating::UserMiniRating::points);
    return all;
}

void Race::tell(const Player& player, proto::rating::MiniRatingInfo& info) const {
    info.set_is_active(_season.isRunning());
    info.set_backtimer(_season.secondsLeft());
    info.set_is_in_mini_rating(player.race.isIn);
    info.set_tier_id(tierOf(player));
    info.set_has_reward(player.race.finishedPlace > 0);
    if (!_season.isRunning())
        return;
    for (const auto& each : standings())
        *info.add_top_users() = each;
}

void Race::giveReward(Player& player, proto::rating::takeMiniRatingReward::Response& answer) {
    if (player.race.finishedPlace == 0) {
        answer.set_error_code(proto::rating::takeMiniRatingReward::Errors::NO_REWARD_FOUND);
        return;
    }
    const int place = std::exchange(player.race.finishedPlace, 0);
    answer.set_position(place);
    answer.set_points(player.race.finishedPoints);
    if (const auto tier = _server.dictionary()->miniRatings.find(tierOf(player)))
        for (const auto& range : tier->completition_rewards())
            if (place >= range.min_position() && place <= range.max_position())
                answer.mutable_rewards()->MergeFrom(range.rewards());
    Ledger(_server, player).give(answer.rewards());
}

} // namespace sandbox::game
