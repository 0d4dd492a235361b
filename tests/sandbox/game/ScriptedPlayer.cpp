#include "tests/sandbox/game/ScriptedPlayer.h"

#include "proto/Codec.h"
#include "proto/main.pb.h"

#include <gtest/gtest.h>

namespace tests {

namespace combat = proto::combat;
namespace main = proto::main;
using combat::CombatPhase;
using combat::CommandIds;
using combat::EventIds;
using sandbox::duel::Position;

namespace {

constexpr int COMBAT = combat::ModId::MODULE_ID;
constexpr int MAIN = main::ModId::MODULE_ID;

template <class Message>
Message read(const std::string& content) {
    Message message;
    EXPECT_EQ(proto::Codec::decode(content, message), "");
    DuelMirror::see(message);
    return message;
}

void set(combat::Position& position, Position place) {
    position.set_x(place.x);
    position.set_y(place.y);
}

} // namespace

void ScriptedPlayer::startClient() {
    _client = platform::create<ScriptedClient>(_port, _key,
        ScriptedClient::Listener{.started = [this] { askActivity(); },
            .lost = [this] { restartClient(); },
            .event =
                [this](int moduleId, int eventId, const std::string& content) {
                    if (moduleId == COMBAT)
                        handleEvent(eventId, content);
                }});
}

void ScriptedPlayer::restartClient() {
    _wasRestarted = true;
    _thinking.stop();
    _duel.reset();
    _client->dispose();
    startClient();
}

void ScriptedPlayer::fight() {
    _stage = Stage::SEARCHING;
    _course.clear();
    _taken.clear();
    _told.clear();
    _wasRestarted = false;
    search();
}

void ScriptedPlayer::search() {
    _client->ask(COMBAT, CommandIds::PUT_PVP_REQUEST);
}

// As a client does that was started anew: it goes on where the server stands.
void ScriptedPlayer::askActivity() {
    _client->ask(MAIN, main::CommandIds::GET_USER_STATE, nullptr, [this](const std::string& content) {
        using proto::common::Activities;
        const auto activity = read<main::getUserState::Response>(content).activity().activity();
        if (_stage == Stage::RESTING)
            return;
        if (activity == Activities::FIGHTING_IN_COMBAT)
            askState();
        else if (activity == Activities::WINNING_COMBAT || activity == Activities::LOSING_COMBAT)
            rest();
        else if (activity == Activities::IDLING)
            search(); // The server has forgotten that we did.
    });
}

void ScriptedPlayer::askState() {
    _client->ask(COMBAT, CommandIds::GET_GAME_INFO, nullptr, [this](const std::string& content) {
        const auto answer = read<combat::getGameInfo::Response>(content);
        if (answer.error_code() < 0)
            return;
        _stage = Stage::FIGHTING;
        _duel.emplace(answer.game_info());
        for (const auto& player : answer.game_info().players()) {
            if (player.user_id() != _userId)
                continue;
            _spells.clear();
            for (const auto& spell : player.spells())
                _spells.push_back(spell.spell_key());
            if (player.state() == combat::playerInfo::State::NOT_READY_TO_COMBAT)
                _client->ask(COMBAT, CommandIds::READY_TO_COMBAT);
        }
    });
}

void ScriptedPlayer::handleEvent(int eventId, const std::string& content) {
    if (eventId == EventIds::PVP_OPPONENT_FOUND)
        _stage = Stage::FIGHTING;
    if (eventId == EventIds::COMBAT_STARTED)
        askState();
    if (eventId == EventIds::GAME_OVER) {
        _hasWon = read<combat::GameOverEvent>(content).won();
        rest();
    }
    if (!_duel)
        return;
    if (eventId == EventIds::PLAYERS_ARE_READY) {
        _duel->apply(read<combat::PlayersAreReadyEvent>(content));
    } else if (eventId == EventIds::TURN_DONE) {
        const auto event = read<combat::TurnDoneEvent>(content);
        _duel->apply(event);
        if (event.actor_user_id() == _userId)
            _told.push_back(event.pos1().ShortDebugString() + event.pos2().ShortDebugString());
    } else if (eventId == EventIds::SPELL_CASTED) {
        const auto event = read<combat::SpellCastedEvent>(content);
        _duel->apply(event);
        if (event.actor_user_id() == _userId)
            _told.push_back(event.spell_key().ShortDebugString());
    } else if (eventId == EventIds::COMBAT_PHASE) {
        const auto event = read<combat::CombatPhaseEvent>(content);
        _duel->apply(event);
        if (event.combat_phase_id() == CombatPhase::CPH_START_TURN)
            _course[event.turn_number()] = _duel->toText();
        else if (event.combat_phase_id() == CombatPhase::CPH_USER_ACTION && event.turn_owner_user_id() == _userId)
            _thinking.start(below(3'000), {this, &ScriptedPlayer::move});
        else
            _thinking.stop();
    }
}

void ScriptedPlayer::move() {
    if (below(50) == 0)
        return; // Lost in thought, until the time is up.
    if (below(3) > 0) {
        cast();
        _thinking.start(1'000, {this, &ScriptedPlayer::move});
    } else {
        swap();
    }
}

void ScriptedPlayer::swap() {
    std::vector<std::pair<Position, Position>> swaps;
    for (int y = 0; y < 6; ++y)
        for (int x = 0; x < 6; ++x)
            for (const Position next : {Position{x + 1, y}, {x, y + 1}})
                if (_duel->field().isSwapEffective({x, y}, next))
                    swaps.emplace_back(Position{x, y}, next);
    if (swaps.empty())
        return;
    const auto [moved, other] = swaps[size_t(below(int(swaps.size())))];
    combat::doTurn::Request request;
    set(*request.mutable_pos1(), moved);
    set(*request.mutable_pos2(), other);
    send(CommandIds::DO_TURN, request, request.pos1().ShortDebugString() + request.pos2().ShortDebugString());
}

void ScriptedPlayer::cast() {
    if (_spells.empty())
        return;
    combat::castSpell::Request request;
    *request.mutable_spell_key() = _spells[size_t(below(int(_spells.size())))];
    set(*request.mutable_position(), {below(6), below(6)});
    send(CommandIds::CAST_SPELL, request, request.spell_key().ShortDebugString());
}

template <class Request>
void ScriptedPlayer::send(int commandId, Request& request, const std::string& move) {
    _client->ask(COMBAT, commandId, &request, [this, move](const std::string& content) {
        if (read<proto::common::DefaultResponse>(content).error_code() == 0)
            _taken.push_back(move);
    });
}

void ScriptedPlayer::rest() {
    _stage = Stage::RESTING;
    _thinking.stop();
    _duel.reset();
    _client->ask(MAIN, main::CommandIds::CLEAR_WINNER_LOSER_STATES);
}

} // namespace tests
