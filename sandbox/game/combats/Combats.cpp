#include "sandbox/game/combats/Combats.h"

#include "proto/Dictionary.h"
#include "proto/dictionary_records.pb.h"
#include "sandbox/game/GameServer.h"

#include <algorithm>
#include <random>

namespace sandbox::game {

namespace {

namespace combat = proto::combat;
using combat::EventIds;

constexpr int MACHINE_COMES_AFTER = 4'000;
constexpr int PREPARATION = 3'000;
constexpr int FIRST_BOT = 101;
constexpr int BOTS = 10;
constexpr int AVATARS = 6;

int below(int limit) {
    static std::mt19937 random{std::random_device()()};
    return int(random() % unsigned(limit));
}

} // namespace

Combat* Combats::find(int playerId) {
    const auto found = std::ranges::find_if(_combats, [&](const Combat& each) { return each.has(playerId); });
    return found == _combats.end() ? nullptr : &*found;
}

void Combats::search(const Player& player, Combat::Kind::Value kind) {
    const auto other = std::ranges::find_if(_searches, [&](const auto& each) { return each.second.kind == kind; });
    if (other != _searches.end()) {
        const int otherId = other->first;
        _searches.erase(other);
        meet(human(player), human(*_server.findPlayer(otherId)), kind);
        return;
    }
    auto& loop = platform::Loop::current();
    const int id = player.id;
    _searches.emplace(
        id,
        Search{kind, loop.now() + SEARCH_SECONDS * 1'000, loop.at(loop.now() + MACHINE_COMES_AFTER, [this, id, kind] {
                   _searches.erase(id);
                   meet(human(*_server.findPlayer(id)), machine(1 + below(AVATARS), FIRST_BOT + below(BOTS)), kind);
               })});
}

void Combats::startCampaign(const Player& player, int campaignId) {
    start({.kind = Combat::Kind::PVE_COMBAT,
           .campaignId = campaignId,
           .sides = {human(player), machine(1 + campaignId % AVATARS, campaignId)}});
}

void Combats::meet(Combat::Side one, Combat::Side other, Combat::Kind::Value kind) {
    for (const auto& [side, opponent] : {std::pair(&one, &other), std::pair(&other, &one)}) {
        if (!side->isHuman())
            continue;
        combat::PvpOpponentFoundEvent event;
        *event.mutable_opponent_info()->mutable_user_info() = opponent->info;
        event.set_preparation_backtimer(PREPARATION / 1'000);
        _server.tell(side->info.user_id(), combat::ModId::MODULE_ID, EventIds::PVP_OPPONENT_FOUND, &event);
    }
    start({.kind = kind, .sides = {std::move(one), std::move(other)}, .preparationMilliseconds = PREPARATION});
}

void Combats::start(Combat::Setting setting) {
    setting.seed = uint64_t(below(1 << 30));
    for (const auto& side : setting.sides)
        _results.erase(side.info.user_id());
    _combats.emplace_back(_server, rules(), std::move(setting), [this](Combat& combat) { finish(combat); });
}

void Combats::finish(const Combat& done) {
    for (const auto& side : done.sides()) {
        if (!side.isHuman())
            continue;
        const int id = side.info.user_id();
        const bool isWinner = done.duel().winnerId() == id;
        _results[id] = isWinner;
        combat::GameOverEvent event;
        event.set_won(isWinner);
        event.set_combat_type(done.kind());
        _server.tell(id, combat::ModId::MODULE_ID, EventIds::GAME_OVER, &event);
    }
    _combats.remove_if([&](const Combat& each) { return &each == &done; });
}

void Combats::tellActivity(int playerId, proto::main::Activity& activity) const {
    using proto::common::Activities;
    const auto search = _searches.find(playerId);
    const auto fight = std::ranges::find_if(_combats, [&](const Combat& each) { return each.has(playerId); });
    const auto result = _results.find(playerId);
    if (search != _searches.end()) {
        activity.set_activity(Activities::PREPARING_TO_COMBAT);
        activity.mutable_request()->set_backtimer(
            uint32_t((search->second.end - platform::Loop::current().now()) / 1'000));
    } else if (fight != _combats.end() && fight->isPreparing()) {
        activity.set_activity(Activities::READY_TO_COMBAT);
        activity.mutable_request()->set_backtimer(uint32_t(fight->remainingMilliseconds() / 1'000));
        *activity.mutable_request()->mutable_opponent_info()->mutable_user_info() = fight->opponentOf(playerId).info;
    } else if (fight != _combats.end()) {
        activity.set_activity(Activities::FIGHTING_IN_COMBAT);
    } else if (result != _results.end()) {
        activity.set_activity(result->second ? Activities::WINNING_COMBAT : Activities::LOSING_COMBAT);
    } else {
        activity.set_activity(Activities::IDLING);
    }
}

std::shared_ptr<const duel::Rules> Combats::rules() {
    if (!_rules)
        _rules = std::make_shared<const duel::Rules>(*_server.dictionary());
    return _rules;
}

Combat::Side Combats::human(const Player& player) {
    Combat::Side side;
    side.info.set_user_id(player.id);
    side.info.set_nick(player.nick);
    side.info.set_gender(player.gender);
    side.info.set_cult_id(player.cultId);
    side.info.set_avatar_id(player.avatarId);
    side.info.set_strength(player.level);
    side.duelist = rules()->duelist(player.cultId, player.id);
    return side;
}

Combat::Side Combats::machine(int monsterId, int userId) {
    Combat::Side side;
    side.info.set_user_id(userId);
    const auto bot = _server.dictionary()->botUsers.find(userId);
    side.info.set_nick(bot ? bot->nick() : "");
    side.info.set_gender(0);
    side.info.set_cult_id(monsterId);
    side.info.set_avatar_id(monsterId);
    side.duelist = rules()->duelist(monsterId, userId);
    return side;
}

} // namespace sandbox::game
