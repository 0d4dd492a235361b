#include "sandbox/game/world/Leagues.h"

#include "platform/formats/NumberText.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/media.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace sandbox::game {

namespace {

constexpr int64_t WEEK = 7 * 86'400'000LL;
constexpr int SEASON_OVER = 61; ///< The announcement's type.
constexpr size_t SHOWN = 20;
constexpr size_t AROUND = 3; ///< On both sides of whoever asks.

int cut(int rating, int threshold) {
    return rating > threshold ? threshold + (rating - threshold) / 2 : rating;
}

} // namespace

Leagues::Leagues(GameServer& server, Rivals& rivals) : _server(server), _rivals(rivals) {
    server.keep(
        "leagues", [this] { return nlohmann::json(_nextCut); },
        [this](const nlohmann::json& state) { state.get_to(_nextCut); });
    server.onOrder("leagues", "cut: the week of the leagues is over", [this](const auto&) { cutRatings(); });
}

void Leagues::goOn(int64_t now) {
    if (_nextCut > now)
        return;
    if (std::exchange(_nextCut, now + WEEK) != 0)
        cutRatings();
}

int Leagues::chaosThreshold() const {
    const auto dictionary = _server.dictionary();
    const auto id = dictionary->parameters.find("rating.id_chaos_league");
    const auto league = dictionary->ratingRanks.find(id ? platform::parseInt(id->pvalue()) : 0);
    return league ? int(league->threshold()) : 0;
}

int Leagues::ratingOf(int userId) const {
    if (const Player* player = _server.findPlayer(userId))
        return player->rating;
    if (const Rival* rival = _rivals.find(userId))
        return rival->rating;
    const auto bot = _server.dictionary()->botUsers.find(userId);
    return bot ? (bot->lower_bound() + bot->upper_bound()) / 2 : 0;
}

Leagues::Standings Leagues::standings() const {
    std::vector<std::tuple<int, int, std::string>> best; // Of two with the same rating, who was here first.
    const auto add = [&, threshold = chaosThreshold()](const auto& one) {
        if (one.rating >= threshold)
            best.emplace_back(-one.rating, one.id, one.nick);
    };
    std::ranges::for_each(_rivals.all(), add);
    for (const auto& [id, player] : _server.players())
        add(player);
    std::ranges::sort(best);

    Standings standings;
    for (const auto& [rating, id, nick] : best) {
        auto& place = standings.emplace_back();
        place.set_user_id(id);
        place.set_nick(nick);
        place.set_position(unsigned(standings.size()));
    }
    return standings;
}

void Leagues::tellTop(const Player& asking, proto::rating::getUserRating::Response& answer) const {
    const auto all = standings();
    const size_t own = size_t(std::ranges::find(all, asking.id, &proto::rating::UserRating::user_id) - all.begin());
    for (size_t i = 0; i < all.size(); ++i) {
        const bool isNear = own < all.size() && i + AROUND >= own && i <= own + AROUND;
        if (i < SHOWN || isNear)
            *answer.add_top() = all[i];
    }
    answer.set_top_reduce_backtimer(int((_nextCut - _server.wallMilliseconds()) / 1'000));
}

void Leagues::cutRatings() {
    const auto dictionary = _server.dictionary();
    const int threshold = chaosThreshold();
    for (const auto& place : standings()) {
        Player* player = _server.findPlayer(place.user_id());
        if (!player)
            continue;
        Ledger::Rewards rewards;
        for (const auto& reward : dictionary->ratingRewards)
            if (player->rating >= int(reward->rating()))
                *rewards.Add() = reward->reward();
        for (const auto& reward : dictionary->ratingTopRewards)
            if (int(place.position()) <= reward->top_rating())
                *rewards.Add() = reward->reward();
        announce(_server, *player, {.typeId = SEASON_OVER, .numbers = {int(place.position())}}, rewards);

        const int change = cut(player->rating, threshold) - player->rating;
        Ledger(_server, *player).give({proto::common::reward::Id::GIVE_RATING_POINTS, {change}});
    }
    for (auto& rival : _rivals.all())
        rival.rating = cut(rival.rating, threshold);
}

} // namespace sandbox::game
