#include "sandbox/game/combats/Combat.h"

#include "platform/Random.h"
#include "proto/Dictionary.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/campaign.pb.h"
#include "proto/dictionary/media.pb.h"
#include "proto/main.pb.h"
#include "proto/tournaments.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/combats/CombatMessages.h"
#include "sandbox/game/combats/Combats.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <ranges>

namespace sandbox::game {

namespace {

namespace combat = proto::combat;

/// All running duels, shared by the commands.
using Shared = std::shared_ptr<Combats>;

/// What one is told while an opponent is looked for: some of the dictionary's texts for that.
void fillHints(const proto::Dictionary& dictionary, combat::getMatchmakingHints::Response& answer) {
    std::vector<std::string> keys;
    for (std::string key = "matcher.hint.1"; dictionary.texts.find(key);
         key = "matcher.hint." + std::to_string(keys.size() + 1))
        keys.push_back(key);
    platform::Random::shuffle(keys);
    constexpr size_t COUNT = 3;
    for (const auto& key : keys | std::views::take(COUNT)) {
        auto elements = nlohmann::json::array();
        if (const auto picture = dictionary.parameters.find(key))
            elements.push_back({{"type", "image"}, {"key", picture->pvalue()}});
        elements.push_back({{"type", "text"}, {"key", key}, {"size", 30}});
        auto& hint = *answer.add_hints();
        hint.set_hint_id(answer.hints_size());
        hint.set_content(nlohmann::json{{"elements", elements}}.dump());
    }
}

/// Each avatar is trained on the map before it meets others.
bool isTrained(const Call& call) {
    const auto cult = call.server.dictionary()->cults.find(call.player.cultId);
    return !cult || Ledger(call.server, call.player).areMet(cult->pvp_restrictions());
}

/// Fills the answer to who looks for an opponent; `mayEnter` is 0 or the reason why not.
template <class Response>
void search(Combats& combats, const Player& player, Combat::Kind::Value kind, int mayEnter, Response& answer) {
    answer.set_error_code(mayEnter);
    if (mayEnter != 0)
        return;
    answer.set_backtimer(Combats::SEARCH_SECONDS);
    combats.search(player, kind);
}

void registerSearch(GameServer& server, const Shared& combats) {
    namespace tournaments = proto::tournaments;
    server.on<combat::putPvpRequest>([combats](Call& call, const auto&, auto& answer) {
        using Errors = combat::putPvpRequest::Errors;
        search(*combats, call.player, Combat::Kind::PVP_ARENA_COMBAT,
            combats->isBusy(call.player.id) ? int(Errors::ALREADY_IN_COMBAT)
            : isTrained(call)               ? 0
                                            : int(Errors::RESTRICTIONS_NOT_SATISFIED),
            answer);
    });
    server.on<tournaments::putTournamentRequest>([combats](Call& call, const auto&, auto& answer) {
        using Errors = tournaments::putTournamentRequest::Errors;
        search(*combats, call.player, Combat::Kind::PVP_TOURNAMENT_COMBAT,
            combats->isBusy(call.player.id) ? int(Errors::ALREADY_IN_TOURNAMENT)
            : isTrained(call)               ? call.server.world().tournament.enter(call.player)
                                            : int(combat::putPvpRequest::Errors::RESTRICTIONS_NOT_SATISFIED),
            answer);
    });
    server.on<combat::getMatchmakingHints>(
        [](Call& call, const auto&, auto& answer) { fillHints(*call.server.dictionary(), answer); });
    server.on<combat::discardPvpRequest>([combats](Call& call, const auto&, auto& answer) {
        const bool isWithdrawn = combats->withdraw(call.player.id);
        answer.set_error_code(isWithdrawn ? 0 : int(combat::discardPvpRequest::Errors::REQUEST_NOT_FOUND));
    });
    server.on<combat::discardPvpOpponent>([](Call&, const auto&, auto& answer) {
        answer.set_error_code(combat::discardPvpOpponent::Errors::REQUEST_NOT_FOUND);
    });
}

void registerCampaign(GameServer& server, const Shared& combats) {
    server.onOrder(
        "training", "again: players who start the game are taught it once more", [&server](const auto& wish) {
            if (wish != "again")
                return;
            server.teachNewPlayers();
            for (auto& [id, player] : server.players())
                player.beginTraining();
        });
    server.on<combat::getPveCompletedCombats>([combats](Call& call, const auto&, auto& answer) {
        answer.mutable_combat_id()->Add(call.player.wonCombats.begin(), call.player.wonCombats.end());
        combats->tellResult(call.player); // Each session begins with this question, and hears of duels by now.
    });
    server.on<combat::putPveRequest>([combats](Call& call, const auto& request, auto& answer) {
        using Errors = combat::putPveRequest::Errors;
        const auto& won = call.player.wonCombats;
        const auto record = call.server.dictionary()->pveCombats.find(int(request.combat_id()));
        if (combats->isBusy(call.player.id)) {
            answer.set_error_code(Errors::ALREADY_IN_COMBAT);
        } else if (!record) {
            answer.set_error_code(Errors::COMBAT_NOT_FOUND);
        } else if (record->has_prev_combat_id() && std::ranges::count(won, record->prev_combat_id()) == 0) {
            answer.set_error_code(Errors::PREV_COMBAT_NOT_COMPLETED);
        } else {
            answer.set_error_code(0);
            combats->startCampaign(call.player, record->combat_id());
        }
    });
}

void registerDuel(GameServer& server, const Shared& combats) {
    server.on<combat::getGameInfo>([combats](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        Combat* own = combats->find(call.player.id);
        answer.set_error_code(own ? 0 : int(combat::doTurn::Errors::GAME_NOT_FOUND));
        if (own)
            own->tellState(call.player.id, *answer.mutable_game_info());
    });
    server.on<combat::readyToCombat>([combats](Call& call, const auto&, auto& answer) {
        Combat* own = combats->find(call.player.id);
        answer.set_error_code(own ? own->setReady(call.player.id) : int(combat::readyToCombat::Errors::GAME_NOT_FOUND));
    });
    server.on<combat::doTurn>([combats](Call& call, const auto& request, auto& answer) {
        Combat* own = combats->find(call.player.id);
        answer.set_error_code(own ? own->swap(call.player.id, CombatMessages::position(request.pos1()),
                                        CombatMessages::position(request.pos2()))
                                  : int(combat::doTurn::Errors::GAME_NOT_FOUND));
    });
    server.on<combat::castSpell>([combats](Call& call, const auto& request, auto& answer) {
        Combat* own = combats->find(call.player.id);
        answer.set_error_code(own ? own->cast(call.player.id, CombatMessages::spellKey(request.spell_key()),
                                        CombatMessages::position(request.position()))
                                  : int(combat::doTurn::Errors::GAME_NOT_FOUND));
    });
    server.on<combat::expressEmotion>([combats](Call& call, const auto& request, auto&) {
        if (Combat* own = combats->find(call.player.id))
            own->expressEmotion(call.player.id, request.emotion_id());
    });
    server.on<combat::adminCombatAction>([combats](Call& call, const auto& request, auto&) {
        using Action = combat::adminCombatAction::request::ActionType;
        Combat* own = combats->find(call.player.id);
        if (!own)
            return;
        switch (request.action()) {
        case Action::SKIP_TURN:
            return own->skipTurn();
        case Action::LOSE:
            return own->surrender(call.player.id);
        case Action::WIN:
            return own->surrender(own->opponentOf(call.player.id).id());
        case Action::GOD_MODE_ON:
        case Action::GOD_MODE_OFF:
            return own->setInvulnerable(call.player.id, request.action() == Action::GOD_MODE_ON);
        }
    });
}

// What the player was doing, asked after a start.
void registerActivity(GameServer& server, const Shared& combats) {
    namespace main = proto::main;
    server.on<main::getUserState>([combats](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        combats->tellActivity(call.player.id, *answer.mutable_activity());
    });
    server.on<main::clearWinnerLoserStates, proto::common::EmptyResponse>(
        [combats](Call& call, const auto&, auto&) { combats->leaveResult(call.player.id); });
}

} // namespace

void registerCombat(GameServer& server) {
    const auto combats = std::make_shared<Combats>(server);
    registerSearch(server, combats);
    registerCampaign(server, combats);
    registerDuel(server, combats);
    registerActivity(server, combats);
}

} // namespace sandbox::game
