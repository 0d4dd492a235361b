#include "sandbox/game/combats/Combats.h"

#include "corelib/StringUtil.h"
#include "platform/Random.h"
#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/media.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/items.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/combats/Prizes.h"
#include "sandbox/game/modules/Modules.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <limits>
#include <random>

namespace sandbox::game {

namespace {

namespace combat = proto::combat;
using combat::EventIds;

constexpr int MACHINE_COMES_AFTER = 4'000;
constexpr int PREPARATION = 3'000;
constexpr int LOST_BY_PASSING = 65; ///< An announcement's type.
constexpr int MACHINES = 100;       ///< Their ids begin with 1.
constexpr int MODEST_RATING = 200;  ///< Better players meet cunning machines too,
constexpr int CUNNING_ONE_IN = 4;   ///< so often.
constexpr int FIRST_RUNE = 301;
constexpr int RUNES = 6;
constexpr int FIRST_PET = 401;
constexpr int PETS = 4; ///< And one of them is none.

} // namespace

Combats::Combats(GameServer& server) : _server(server), _random(platform::Random::number()) {
    server.onOrder("seed", "NUMBER: the next opponents and duels are the same after the same number",
        [this](const auto& seed) { _random.seed(unsigned(std::atoi(seed.c_str()))); });
    server.keep(
        "combats", [this] { return write(); }, [this](const nlohmann::json& combats) { read(combats); });
    server.onLastingOrder(
        "search", "nobody or discarded: nobody is found, and the search ends so", [this](const auto& end) {
            _searchEnd = end == "nobody"      ? EventIds::PVP_REQUEST_TIMEDOUT
                         : end == "discarded" ? EventIds::PVP_REQUEST_DISCARDED
                                              : EventIds::PVP_OPPONENT_FOUND;
        });
    server.onLastingOrder("hands", "forgiving, careful or cunning: a machine plays for who begins a duel, this well",
        [this](const auto& strength) { _hands = duel::Opponent::strengthNamed(strength); });
    server.onOrder("opponent", "gone: machines leave in the middle of their duels", [this](const auto& state) {
        for (auto& each : _combats)
            if (state == "gone")
                each.abandonByMachine();
    });
}

Combat* Combats::find(int playerId) {
    const auto found = std::ranges::find_if(_combats, [&](const Combat& each) { return each.has(playerId); });
    return found == _combats.end() ? nullptr : &*found;
}

// --- Ways in ---

void Combats::search(const Player& player, Combat::Kind::Value kind) {
    const auto other = std::ranges::find_if(_searches, [&](const auto& each) { return each.second.kind == kind; });
    if (other != _searches.end() && _searchEnd == EventIds::PVP_OPPONENT_FOUND) {
        const int otherId = other->first;
        _searches.erase(other);
        meet(human(player), human(*_server.findPlayer(otherId)), kind);
        return;
    }
    auto& loop = platform::Loop::current();
    const int64_t end = loop.now() + SEARCH_SECONDS * 1'000;
    const int64_t moment = _searchEnd == EventIds::PVP_REQUEST_TIMEDOUT ? end : loop.now() + MACHINE_COMES_AFTER;
    _searches[player.id] = {kind, end, loop.at(moment, [this, id = player.id] { endSearch(id); })};
}

void Combats::endSearch(int playerId) {
    const auto kind = _searches.at(playerId).kind;
    _searches.erase(playerId);
    if (_searchEnd != EventIds::PVP_OPPONENT_FOUND) {
        _server.tell(playerId, combat::ModId::MODULE_ID, _searchEnd);
        return;
    }
    const Player& player = *_server.findPlayer(playerId);
    meet(human(player), rival(player, kind), kind);
}

void Combats::meet(Combat::Side one, Combat::Side other, Combat::Kind::Value kind) {
    Combat::Setting setting{.kind = kind,
        .sides = {std::move(one), std::move(other)},
        .seed = _random(),
        .preparationMilliseconds = PREPARATION};
    nameMachines(setting);
    for (const size_t i : {0, 1}) {
        if (!setting.sides[i].isHuman())
            continue;
        combat::PvpOpponentFoundEvent event;
        *event.mutable_opponent_info()->mutable_user_info() = setting.sides[1 - i].info;
        event.set_preparation_backtimer(PREPARATION / 1'000);
        _server.tell(setting.sides[i].id(), event);
    }
    start(std::move(setting));
}

void Combats::startCampaign(const Player& player, int campaignId) {
    start(campaign(player, campaignId, _random()));
}

Combat& Combats::start(Combat::Setting setting) {
    for (auto& side : setting.sides) {
        _results.erase(side.id());
        if (_hands && side.isHuman()) {
            side.isPlayedForHim = true;
            side.strength = *_hands;
        }
    }
    return _combats.emplace_back(_server, rules(), std::move(setting), [this](Combat& combat) { finish(combat); });
}

// --- Who fights ---

Combat::Side Combats::human(const Player& player) {
    Combat::Side side{.info = userInfoOf(player), .duelist = rules()->duelist(player.cultId, player.id)};
    for (auto& spell : side.duelist.spells) {
        if (const auto known = player.spells.find(spell.key.spellId); known != player.spells.end())
            spell.level = known->second;
    }
    for (const auto skill : {duel::Skill::WILL, duel::Skill::ATTACK, duel::Skill::MAX_HEALTH, duel::Skill::HEALING})
        side.duelist.skills[skill] = proto::Amounts::at(player.skills, int(skill)); // With what his cards have given.
    side.duelist.skills[duel::Skill::HEALTH] = side.duelist.skills[duel::Skill::MAX_HEALTH];

    for (const auto& worn : player.wornItems) {
        if (worn.cultId != player.cultId)
            continue;
        if (isHungry(worn.item))
            side.isPetHungry = true;
        else
            rules()->equip(side.duelist, worn.item.artikulId, worn.item.level);
    }
    std::map<int, int> potions;
    for (const auto& [slotId, potion] : player.belt)
        potions[potion.artikulId] += potion.count;
    for (const auto& [artikulId, count] : potions)
        rules()->equip(side.duelist, artikulId, 1, count);
    return side;
}

/// Such a pet stays at home.
bool Combats::isHungry(const Item& item) const {
    const auto artikul = _server.dictionary()->itemArtikuls.find(item.artikulId);
    return item.hunger > 0 && artikul &&
           item.hunger >= proto::Amounts::at(artikul->art_skills(), proto::items::ArtSkills::AS_MAX_SATIETY);
}

Combat::Side Combats::machine(int userId, int monsterId, int rating) {
    Combat::Side side{.duelist = rules()->duelist(monsterId, userId), .monsterId = monsterId};
    rules()->equip(side.duelist, FIRST_RUNE + userId % RUNES);
    rules()->equip(side.duelist, FIRST_PET + userId % PETS);
    side.info.set_user_id(userId);
    dress(side.info, monsterId);
    side.info.set_rating_pvp(rating);
    if (const auto guardian = _server.dictionary()->botUsers.find(userId)) {
        side.info.set_nick(guardian->nick());
        side.info.set_rating_pvp(guardian->upper_bound());
    }
    rules()->grow(side.duelist, side.info.rating_pvp());
    return side;
}

/// Each duel has its own, which fits the look. Guardians have one of their own.
void Combats::nameMachines(Combat::Setting& setting) const {
    for (auto& side : setting.sides) {
        const auto names = _server.dictionary()->parameters.find("duel.names." + std::to_string(side.info.avatar_id()));
        if (side.isHuman() || !side.info.nick().empty() || !names)
            continue;
        const auto all = corelib::StringUtil::split(names->pvalue(), ' ');
        side.info.set_nick(all[setting.seed % all.size()]);
    }
}

/// Guardians look like nobody else. Of the others each third wears the second look of his class.
void Combats::dress(proto::common::UserInfo& info, int monsterId) const {
    const auto dictionary = _server.dictionary();
    const auto monster = dictionary->monsters.find(monsterId);
    const bool hasSpells = monster && !monster->spells().empty();
    const auto spell = hasSpells ? dictionary->spells.find(monster->spells(0).spell_id()) : nullptr;
    info.set_cult_id(spell ? spell->cult_id() : monsterId); // He has learned from this class.
    info.set_avatar_id(monster ? monster->avatar_id() : 0);
    if (info.avatar_id() != 0)
        return;
    info.set_gender((info.user_id() + monsterId) % 3 == 0);
    if (const auto look = dictionary->avatarsByCultAndGender.find({monsterId, info.gender()}))
        info.set_avatar_id(look->avatar_id());
}

Combat::Setting Combats::campaign(const Player& player, int campaignId, uint64_t seed) {
    const auto combat = rules()->campaignCombat(campaignId, player.id);
    Combat::Side opponent{.duelist = combat.opponent,
        .monsterId = combat.opponent.userId,
        .strength = duel::Opponent::strengthOf(combat.level)};
    opponent.info.set_user_id(combat.opponent.userId);
    opponent.info.set_nick(_server.dictionary()->botUsers.find(combat.opponent.userId)->nick());
    opponent.info.set_cult_id(combat.avatarId);
    opponent.info.set_avatar_id(combat.avatarId);
    opponent.info.set_strength(combat.level);
    return {.kind = Combat::Kind::PVE_COMBAT,
        .campaignId = campaignId,
        .sides = {human(player), std::move(opponent)},
        .seed = seed,
        .opening = combat.opening};
}

/// Who is about to leave his league meets its guardian; 0: there is none.
int Combats::guardianOf(int rating) const {
    int end = std::numeric_limits<int>::max();
    for (const auto& league : _server.dictionary()->ratingRanksList) { // The highest first.
        if (int(league->threshold()) <= rating)
            return end - rating <= league->boss_rating_range() ? league->boss_bot_id() : 0;
        end = int(league->threshold());
    }
    return 0;
}

Combat::Side Combats::rival(const Player& player, Combat::Kind::Value kind) {
    // A tournament moves no rating: there the same guardian would come, and pay, again and again.
    if (const int guardian = kind == Combat::Kind::PVP_ARENA_COMBAT ? guardianOf(player.rating) : 0)
        return machine(guardian, guardian, player.rating);
    const auto& cults = _server.dictionary()->cults.all();
    auto side = machine(1 + _random() % MACHINES, cults[_random() % cults.size()]->cult_id(), player.rating);
    const auto found = player.triggers.find(Trigger::WINS);
    const int wins = found == player.triggers.end() ? 0 : found->second;
    if (wins == 0)
        side.strength = duel::Opponent::Strength::FORGIVING; // The arena welcomes whoever is new.
    else if (player.rating > MODEST_RATING && _random() % CUNNING_ONE_IN == 0)
        side.strength = duel::Opponent::Strength::CUNNING;
    return side;
}

std::shared_ptr<const duel::Rules> Combats::rules() {
    if (!_rules)
        _rules = std::make_shared<const duel::Rules>(*_server.dictionary());
    return _rules;
}

// --- The end ---

void Combats::finish(const Combat& done) {
    for (const auto& side : done.setting().sides) {
        if (!side.isHuman())
            continue;
        const int id = side.id();
        Prizes prizes(_server, done, *_server.findPlayer(id));
        auto& event = _results[id] = {};
        event.set_won(done.duel().winnerId() == id);
        event.set_combat_type(done.setting().kind);
        *event.mutable_rewards() = prizes.rewards();
        _server.tell(id, event);
        prizes.give();
        std::map<int, int> potions;
        for (const auto& move : done.moves())
            if (move.kind == Combat::Move::CAST && move.userId == id)
                ++potions[move.spell.artikulId];
        tireThings(_server, *_server.findPlayer(id), potions);
        // In the campaign he tries again at once, and would read it at home, long after.
        if (done.hasPassedTooOften(id) && done.setting().kind != Combat::Kind::PVE_COMBAT)
            announce(_server, *_server.findPlayer(id), {.typeId = LOST_BY_PASSING});
    }
    _combats.remove_if([&](const Combat& each) { return &each == &done; });
    _server.save(); // The duel is gone and its prizes are given, or neither.
}

void Combats::tellResult(const Player& player) {
    const auto result = _results.find(player.id);
    if (result == _results.end() || player.wonCombats.empty()) // Who has never won begins with the introduction again.
        return;
    _server.tell(player.id, result->second);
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
        activity.set_activity(result->second.won() ? Activities::WINNING_COMBAT : Activities::LOSING_COMBAT);
    } else {
        activity.set_activity(Activities::IDLING);
    }
}

// --- Over a restart: a duel is what it began with and all moves, from which the same duel comes again ---

nlohmann::json Combats::write() const {
    nlohmann::json state{{"ends", nlohmann::json::array()}, {"running", nlohmann::json::array()}};
    for (const auto& [playerId, event] : _results) {
        const std::string bytes = event.SerializePartialAsString();
        state["ends"].push_back({playerId, std::vector<uint8_t>(bytes.begin(), bytes.end())});
    }
    for (const auto& each : _combats) {
        const auto& setting = each.setting();
        nlohmann::json entry{{"kind", setting.kind}, {"campaign", setting.campaignId}, {"seed", setting.seed}};
        for (const auto& side : setting.sides)
            entry["sides"].push_back({side.id(), side.monsterId, side.info.rating_pvp(), side.strength});
        for (const auto& [kind, userId, position, other, spell] : each.moves())
            entry["moves"].push_back(
                {kind, userId, position.x, position.y, other.x, other.y, spell.spellId, spell.artikulId});
        state["running"].push_back(entry);
    }
    return state;
}

void Combats::read(const nlohmann::json& state) {
    for (const auto& [playerId, bytes] :
        state.value("ends", std::vector<std::pair<int, std::vector<uint8_t>>>())) // Older files have none.
        _results[playerId].ParsePartialFromArray(bytes.data(), int(bytes.size()));
    for (const auto& entry : state.at("running")) {
        const auto sides = entry.at("sides").get<std::array<std::vector<int>, 2>>();
        const auto sideOf = [&](std::vector<int> told) {
            told.resize(4); // Older files say less of machines.
            if (told[1] == 0)
                return human(*_server.findPlayer(told[0]));
            auto side = machine(told[0], told[1], told[2]);
            side.strength = duel::Opponent::Strength(told[3]);
            return side;
        };
        const int campaignId = entry.at("campaign");
        auto setting = campaignId ? campaign(*_server.findPlayer(sides[0].at(0)), campaignId, entry.at("seed"))
                                  : Combat::Setting{.kind = Combat::Kind::Value(entry.at("kind").get<int>()),
                                        .sides = {sideOf(sides[0]), sideOf(sides[1])},
                                        .seed = entry.at("seed")};
        nameMachines(setting);
        std::vector<Combat::Move> moves;
        for (const auto& move : entry.value("moves", nlohmann::json::array())) {
            const auto [kind, userId, x, y, otherX, otherY, spellId, artikulId] = move.get<std::array<int, 8>>();
            moves.push_back({kind, userId, {x, y}, {otherX, otherY}, {spellId, artikulId}});
        }
        if (!start(std::move(setting)).resume(moves))
            _combats.pop_back(); // The rules have changed since.
    }
}

} // namespace sandbox::game
