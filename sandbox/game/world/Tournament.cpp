#include "sandbox/game/world/Tournament.h"

#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/progress.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>

namespace sandbox::game {

namespace {

constexpr int ID = 1;
constexpr int CONTENT_LOCK = 25;
constexpr int TRIES = 3;
constexpr int SHOWN = 10;

enum AnnouncementType { STARTED = 52, COMPLETED = 53, ATTEMPT_OVER = 54 };

} // namespace

std::shared_ptr<const Tournament::Record> Tournament::record() const {
    return _server.dictionary()->tournaments.find(ID);
}

void Tournament::goOn() {
    if (_season.goOn())
        _season.isRunning() ? start() : finish();
}

void Tournament::start() {
    for (auto& [id, player] : _server.players()) {
        player.tournament = {};
        if (std::ranges::count(player.contentLock, CONTENT_LOCK) == 0)
            announce(_server, player, {.typeId = STARTED, .numbers = {ID}});
    }
}

void Tournament::finish() {
    for (auto& [id, player] : _server.players()) // Who comes only now would be invited too late.
        std::erase_if(player.announcements, [](const Announcement& each) { return each.typeId == STARTED; });
    int place = 0;
    for (const auto& each : standings()) {
        ++place;
        Player* player = _server.findPlayer(each.user_id());
        if (!player)
            continue;
        if (player->tournament.isIn)
            endAttempt(*player, true);
        Ledger::Rewards rewards;
        for (const auto& range : record()->completition_rewards())
            if (place >= range.min_position() && place <= range.max_position())
                rewards.MergeFrom(range.rewards());
        announce(_server, *player, {.typeId = COMPLETED, .numbers = {ID, each.wins_counter(), place}}, rewards);
    }
}

int Tournament::enter(Player& player) {
    using Errors = proto::tournaments::putTournamentRequest::Errors;
    if (!_season.isRunning() || !record())
        return Errors::NO_ACTIVE_TOURNAMENT;
    if (player.tournament.isIn)
        return 0;
    if (Ledger(_server, player).charge(record()->entry_price()) != 0)
        return Errors::INSUFICCIENT_FUNDS;
    player.tournament.isIn = true;
    player.tournament.series = 0;
    player.tournament.tries = TRIES;
    return 0;
}

void Tournament::countDuel(Player& player, bool isWinner) {
    auto& own = player.tournament;
    if (!own.isIn) // The tournament ended while they fought.
        return;
    if (isWinner) {
        ++own.series;
        ++own.wins;
    } else if (--own.tries == 0) {
        endAttempt(player, false);
    }
}

void Tournament::endAttempt(Player& player, bool isTimeOver) {
    player.tournament.isIn = false;
    const int series = player.tournament.series;
    Ledger::Rewards rewards;
    for (const auto& range : record()->range_rewards())
        if (series >= range.min_score() && series <= range.max_score())
            rewards.MergeFrom(range.rewards());
    Ledger(_server, player).addToTrigger(Trigger::TOURNAMENT_ATTEMPTS, 1);
    announce(_server, player, {.typeId = ATTEMPT_OVER, .numbers = {ID, series, isTimeOver}}, rewards);
}

Tournament::Standings Tournament::standings() const {
    Standings all;
    const auto add = [&all](int id, const std::string& nick, int rating, int wins) {
        auto& one = all.emplace_back();
        one.set_user_id(id);
        one.set_nick(nick);
        one.set_best_rating(rating);
        one.set_wins_counter(wins);
    };
    for (const auto& [id, player] : _server.players()) // Before others who have won as often.
        if (player.tournament.isIn || player.tournament.wins > 0)
            add(id, player.nick, player.rating, player.tournament.wins);
    const double day = _season.share();
    for (const auto& rival : _rivals.all())
        add(rival.id, rival.nick, rival.rating, int(rival.eagerness * day));
    std::ranges::stable_sort(all, std::ranges::greater(), &proto::tournaments::UserInfo::wins_counter);
    return all;
}

void Tournament::tell(proto::tournaments::TournamentInfo& info) const {
    const int secondsLeft = _season.secondsLeft();
    if (!_season.isRunning()) {
        info.set_next_tournament_id(ID);
        info.set_next_tournament_backtimer(secondsLeft);
    } else {
        info.set_active_tournament_id(ID);
        info.set_tournament_backtimer(secondsLeft);
    }
    for (const auto& each : standings())
        if (info.top_users_size() < SHOWN)
            *info.add_top_users() = each;
}

void Tournament::tell(const Player& player, proto::tournaments::UserTournamentInfo& info) const {
    auto& user = *info.mutable_user_info();
    user.set_user_id(player.id);
    user.set_nick(player.nick);
    user.set_best_rating(player.rating);
    user.set_wins_counter(player.tournament.wins);
    info.set_current_rating(player.tournament.series);
    info.set_is_participant(player.tournament.isIn);
    info.set_tries_counter(player.tournament.tries);
    if (record())
        *info.mutable_entry_price() = record()->entry_price();
}

} // namespace sandbox::game
