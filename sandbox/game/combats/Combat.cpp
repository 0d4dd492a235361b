#include "sandbox/game/combats/Combat.h"

#include "sandbox/game/GameServer.h"
#include "sandbox/game/combats/CombatMessages.h"
#include "sandbox/game/duel/Playback.h"

#include <algorithm>

namespace sandbox::game {

namespace {

namespace combat = proto::combat;
using combat::CombatPhase;
using duel::Playback;
using duel::Toll;

constexpr int GATHERING_TIME = 30'000; ///< Who is not here by then finds the duel under way.
constexpr int TURN_TIME = 30'000;
constexpr int FROZEN_TURN_TIME = 12'000;
constexpr int CAMPAIGN_TURN_TIME = 60'000; ///< Some of it goes into reading what one is taught.
constexpr int GRACE = 1'000; ///< The last move of a turn is still on its way when the player's clock shows 0.
constexpr int ABSENCE = 60'000;
constexpr int MOST_PASSED_TURNS = 3;
constexpr int LAST_LOOK = 1'000; ///< At what the last blow has done, before the loser falls.

int codeOf(duel::Refusal refusal) {
    using Errors = combat::doTurn::Errors;
    switch (refusal) {
    case duel::Refusal::NONE:
        return 0;
    case duel::Refusal::NOT_OWNER:
        return Errors::PLAYER_ISNT_TURN_OWNER;
    case duel::Refusal::WRONG_PHASE:
        return Errors::INCORRECT_PHASE;
    case duel::Refusal::INVALID_POSITION:
        return Errors::INVALID_POSITION;
    case duel::Refusal::NO_LINE:
    case duel::Refusal::NO_SUCH_SPELL:
    case duel::Refusal::SPELL_UNAVAILABLE:
    case duel::Refusal::NOTHING_GAINED:
        return Errors::NON_EFFECTIVE_TURN;
    case duel::Refusal::PARALYZED:
        return Errors::PLAYER_IS_PARALYZED;
    case duel::Refusal::IS_OVER:
        return Errors::GAME_HAS_INVALID_STATE;
    }
    return Errors::GAME_HAS_INVALID_STATE;
}

} // namespace

Combat::Combat(
    GameServer& server, std::shared_ptr<const duel::Rules> rules, Setting setting, std::function<void(Combat&)> ended)
    : _server(server), _ended(std::move(ended)), _setting(std::move(setting)),
      _duel(std::move(rules), _setting.sides[0].duelist, _setting.sides[1].duelist, _setting.seed, _setting.opening),
      _start(platform::Loop::current().now()) {
    for (const auto& side : _setting.sides) {
        if (!side.isHuman() || side.isPlayedForHim)
            presence(side.id()).machine.emplace(side.id(), side.strength, _setting.seed);
    }
    _stageEnd = _shownUntil = _start + _setting.preparationMilliseconds;
    if (_setting.preparationMilliseconds > 0)
        schedule();
    else
        open();
}

bool Combat::hasPassedTooOften(int userId) const {
    return _presences[_setting.sides[0].id() == userId ? 0 : 1].passedTurns >= MOST_PASSED_TURNS;
}

int Combat::remainingMilliseconds() const {
    return int(std::max<int64_t>(0, _stageEnd - platform::Loop::current().now()));
}

// --- What players ask for ---

void Combat::tellState(int userId, combat::GameInfo& info) {
    const bool isUnderWay = _stage == Stage::FIGHTING || _stage == Stage::OVER; // Its last blow is being shown.
    const auto phase = _stage == Stage::FIGHTING ? CombatPhase::CPH_USER_ACTION
                       : isUnderWay              ? CombatPhase::CPH_END_TURN
                                                 : CombatPhase::CPH_NO_PHASE;
    for (const auto& side : _setting.sides) {
        auto& player = *info.add_players();
        CombatMessages::fillDuelist(_duel.duelist(side.id()), _duel.rules(), player);
        player.set_state(
            isUnderWay ? combat::playerInfo::State::ALIVE : combat::playerInfo::State::NOT_READY_TO_COMBAT);
        *player.mutable_user_info() = side.info;
    }
    CombatMessages::fillField(_duel.field(), *info.mutable_field());
    info.set_current_user_id(_duel.ownerId());
    info.set_turn_number(_duel.turnNumber());
    info.set_current_phase(phase);
    info.set_turn_backtimer(remainingMilliseconds());
    if (_setting.campaignId)
        info.set_combat_id(_setting.campaignId);
    if (isUnderWay) { // The phase of the state itself is not shown to who comes back.
        const auto event = CombatMessages::phase(
            phase, remainingMilliseconds(), {.userId = _duel.ownerId(), .turnNumber = _duel.turnNumber()});
        _server.tell(userId, event);
    }
}

int Combat::setReady(int userId) {
    if (_stage != Stage::GATHERING)
        return combat::readyToCombat::Errors::GAME_HAS_INVALID_STATE;
    presence(userId).isReady = true;
    if (std::ranges::all_of(_presences, [](const Presence& each) { return each.isReady || each.machine; }))
        begin();
    return 0;
}

int Combat::swap(int userId, duel::Position moved, duel::Position other) {
    if (_stage != Stage::FIGHTING)
        return combat::doTurn::Errors::INCORRECT_PHASE;
    if (const auto refusal = _duel.checkSwap(userId, moved, other); refusal != duel::Refusal::NONE)
        return codeOf(refusal);
    presence(userId).passedTurns = 0;
    _moves.push_back({.kind = Move::SWAP, .userId = userId, .position = moved, .other = other});
    const auto turn = _duel.swap(moved, other);
    awaitPlayback(Playback::of(turn));
    tell(CombatMessages::turn(turn), Toll::of(turn));
    endTurn();
    return 0;
}

int Combat::cast(int userId, const duel::SpellKey& key, duel::Position position) {
    if (_stage != Stage::FIGHTING)
        return combat::doTurn::Errors::INCORRECT_PHASE;
    if (const auto refusal = _duel.checkCast(userId, key, position); refusal != duel::Refusal::NONE) {
        if (refusal == duel::Refusal::NOTHING_GAINED) { // The player hears why, and keeps it.
            const auto speech = CombatMessages::speech(userId, "duel.speech.needless");
            _server.tell(userId, speech);
        }
        return codeOf(refusal);
    }
    presence(userId).passedTurns = 0;
    _hasOwnerActed = true;
    _moves.push_back({.kind = Move::CAST, .userId = userId, .position = position, .spell = key});
    const auto cast = _duel.cast(key, position);
    awaitPlayback(Playback::of(cast));
    tell(CombatMessages::cast(cast), Toll::of(cast));
    if (!_duel.canAct())
        endTurn();
    return 0;
}

void Combat::expressEmotion(int userId, int emotionId) {
    combat::OpponentExpressesEmotionEvent event;
    event.set_emotion_id(emotionId);
    _server.tell(opponentOf(userId).id(), event);
}

void Combat::surrender(int userId) {
    if (_stage == Stage::OVER)
        return;
    _duel.surrender(userId);
    endTurn();
}

// --- Cheats ---

void Combat::skipTurn() {
    if (_stage != Stage::FIGHTING)
        return;
    _moves.push_back({.kind = Move::PASS, .userId = _duel.ownerId()});
    endTurn();
}

void Combat::setInvulnerable(int userId, bool isInvulnerable) {
    _moves.push_back({.kind = isInvulnerable ? Move::INVULNERABLE : Move::VULNERABLE, .userId = userId});
    _duel.setInvulnerable(userId, isInvulnerable);
}

void Combat::abandonByMachine() {
    for (auto& each : _presences)
        each.goneSince = platform::Loop::current().now();
    _machineMove.reset();
    schedule();
}

// --- The order of a duel ---

void Combat::open() {
    _stage = Stage::GATHERING;
    _stageEnd = platform::Loop::current().now() + GATHERING_TIME;
    tell(combat::CombatStartedEvent());
    schedule();
}

void Combat::begin() {
    _stage = Stage::FIGHTING;
    _moves.push_back({.kind = Move::BEGINNING});
    const int first = _duel.ownerId();
    letMachinesFeel(); // Who is polite greets before the coin falls.
    awaitPlayback(Playback::BEGINNING);
    tell(CombatMessages::start(first, _duel.start()));
    beginTurn();
}

void Combat::beginTurn() {
    const auto changes = _duel.startTurn();
    awaitPlayback(Playback::of(changes));
    tellPhase(CombatPhase::CPH_START_TURN, changes);
    if (!_duel.canAct()) { // Stunned, or struck down by what lies on him.
        endTurn();
        return;
    }
    _hasOwnerActed = false;
    if (isOwnerFrozen())
        say(_duel.ownerId(), "duel.speech.frozen");
    else if (presence(_duel.ownerId()).passedTurns == MOST_PASSED_TURNS - 1)
        say(_duel.ownerId(), "duel.speech.last_chance");
    else if (_duel.turnNumber() <= 2 && std::ranges::find(_setting.sides, _duel.ownerId(), &Side::id)->isPetHungry)
        say(_duel.ownerId(), "duel.speech.hungry_pet"); // In his first turn, or he would wonder where it is.
    awaitAction();
}

void Combat::awaitAction() {
    _stageEnd = _shownUntil + (isOwnerFrozen()          ? FROZEN_TURN_TIME
                                  : _setting.campaignId ? CAMPAIGN_TURN_TIME
                                                        : TURN_TIME);
    tellPhase(CombatPhase::CPH_USER_ACTION, {.userId = _duel.ownerId(), .turnNumber = _duel.turnNumber()});
    letMachineThink();
    schedule();
}

void Combat::endTurn() {
    _machineMove.reset();
    if (_stage == Stage::FIGHTING) { // Also after the last blow: nobody moves while it is being shown.
        const auto changes = _duel.isOver()
                                 ? duel::PhaseChanges{.userId = _duel.ownerId(), .turnNumber = _duel.turnNumber()}
                                 : _duel.endTurn();
        awaitPlayback(Playback::of(changes));
        tellPhase(CombatPhase::CPH_END_TURN, changes);
        letMachinesFeel();
    }
    if (!_duel.isOver()) {
        beginTurn();
        return;
    }
    _stage = Stage::OVER;
    const bool isStruckDown = _duel.opponentOf(_duel.winnerId()).skills[duel::Skill::HEALTH] == 0;
    _stageEnd = isStruckDown ? _shownUntil + LAST_LOOK : platform::Loop::current().now();
    schedule();
}

void Combat::pass() {
    const int ownerId = _duel.ownerId();
    if (!_hasOwnerActed && !isOwnerFrozen() && ++presence(ownerId).passedTurns == MOST_PASSED_TURNS)
        _duel.surrender(ownerId);
    skipTurn();
}

// --- Machines ---

void Combat::letMachineThink() {
    Presence& owner = presence(_duel.ownerId());
    if (_isResuming || !owner.machine || owner.goneSince >= 0)
        return;
    _machineMove = owner.machine->think(_duel);
    _machineMoment = _shownUntil + _machineMove->thinkingMilliseconds;
}

void Combat::letMachineMove() {
    const int ownerId = _duel.ownerId();
    const auto move = *std::exchange(_machineMove, std::nullopt);
    switch (move.kind) {
    case duel::Opponent::Move::Kind::SWAP:
        swap(ownerId, move.position, move.other);
        break;
    case duel::Opponent::Move::Kind::CAST:
        cast(ownerId, move.spell, move.position);
        if (_stage == Stage::FIGHTING && !_machineMove) {
            letMachineThink();
            schedule();
        }
        break;
    case duel::Opponent::Move::Kind::PASS:
        skipTurn();
        break;
    }
}

void Combat::letMachinesFeel() {
    if (_isResuming)
        return;
    for (const auto& side : _setting.sides) {
        auto& machine = presence(side.id()).machine;
        const auto expression = machine ? machine->feel(_duel) : std::nullopt;
        if (!expression)
            continue;
        if (!expression->textKey.empty())
            say(side.id(), expression->textKey);
        else // Nobody is moved by what he hasn't seen yet.
            presence(side.id()).feeling = platform::Loop::current().at(_shownUntil,
                [this, id = side.id(), emotionId = expression->emotionId] { expressEmotion(id, emotionId); });
    }
}

// --- Time ---

int64_t Combat::absenceEnd(size_t side) const {
    if (!_presences[side].machine)
        return std::max(_start, _server.lastSignOf(_setting.sides[side].id())) + ABSENCE;
    return _presences[side].goneSince < 0 ? std::numeric_limits<int64_t>::max() : _presences[side].goneSince + ABSENCE;
}

void Combat::awaitPlayback(int milliseconds) {
    if (!_isResuming)
        _shownUntil = std::max(_shownUntil, platform::Loop::current().now()) + milliseconds;
}

void Combat::schedule() {
    if (_isResuming)
        return;
    auto& loop = platform::Loop::current();
    int64_t moment = std::min({_stageEnd + (_stage == Stage::FIGHTING ? GRACE : 0), absenceEnd(0), absenceEnd(1)});
    if (_machineMove)
        moment = std::min(moment, _machineMoment);
    if (_stage == Stage::OVER)
        moment = _stageEnd;
    _alarm = loop.at(moment, [this] { handleMoment(); });
}

void Combat::handleMoment() {
    const int64_t now = platform::Loop::current().now();
    if (_stage == Stage::OVER)
        _ended(*this);
    else if (now >= absenceEnd(0) || now >= absenceEnd(1))
        surrender(_setting.sides[absenceEnd(0) <= absenceEnd(1) ? 0 : 1].id());
    else if (_machineMove && now >= _machineMoment)
        letMachineMove();
    else if (now < _stageEnd + (_stage == Stage::FIGHTING ? GRACE : 0))
        schedule(); // Somebody was heard of in the meantime.
    else if (_stage == Stage::PREPARING)
        open();
    else if (_stage == Stage::GATHERING)
        begin();
    else
        pass();
}

bool Combat::resume(const std::vector<Move>& moves) {
    _isResuming = true;
    const bool isTrue = std::ranges::all_of(moves, [&](const Move& move) {
        switch (move.kind) {
        case Move::BEGINNING:
            begin();
            return true;
        case Move::SWAP:
            return swap(move.userId, move.position, move.other) == 0;
        case Move::CAST:
            return cast(move.userId, move.spell, move.position) == 0;
        case Move::PASS:
            skipTurn();
            return true;
        default:
            setInvulnerable(move.userId, move.kind == Move::INVULNERABLE);
            return true;
        }
    });
    _isResuming = false;
    if (_stage == Stage::FIGHTING)
        awaitAction();
    else
        schedule();
    return isTrue;
}

// --- Telling ---

void Combat::say(int userId, const std::string& textKey) {
    tell(CombatMessages::speech(userId, textKey));
}

void Combat::tell(const google::protobuf::Message& event) {
    if (_isResuming)
        return;
    for (const auto& side : _setting.sides) {
        if (side.isHuman())
            _server.tell(side.id(), event);
    }
}

/// The client holds back what waits for an effect, so that goes first. The sum comes with the last stones.
void Combat::tell(const google::protobuf::Message& event, const std::vector<Toll>& tolls) {
    const auto tellTolls = [&](bool areOfEffects) {
        for (const auto& toll : tolls)
            if ((toll.effectId != 0) == areOfEffects)
                for (const auto& number : CombatMessages::toll(toll))
                    tell(number);
    };
    tellTolls(true);
    tell(event);
    tellTolls(false);
}

void Combat::tellPhase(CombatPhase::Value phase, const duel::PhaseChanges& changes) {
    const int64_t end = phase == CombatPhase::CPH_USER_ACTION ? _stageEnd : _shownUntil;
    const int remaining = int(end - platform::Loop::current().now());
    tell(CombatMessages::phase(phase, remaining, changes), Toll::of(changes));
}

} // namespace sandbox::game
