#include "sandbox/game/combats/Combat.h"

#include "sandbox/game/GameServer.h"
#include "sandbox/game/combats/CombatMessages.h"
#include "sandbox/game/duel/Playback.h"

#include <algorithm>

namespace sandbox::game {

namespace {

namespace combat = proto::combat;
using combat::CombatPhase;
using combat::EventIds;
using duel::Playback;

constexpr int GATHERING_TIME = 30'000; ///< Who is not here by then finds the duel under way.
constexpr int TURN_TIME = 30'000;
constexpr int GRACE = 1'000; ///< The last move of a turn is still on its way when the player's clock shows 0.
constexpr int ABSENCE = 60'000;
constexpr int MOST_PASSED_TURNS = 3;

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
        return Errors::NON_EFFECTIVE_TURN;
    case duel::Refusal::PARALYZED:
        return Errors::PLAYER_IS_PARALYZED;
    case duel::Refusal::IS_OVER:
        return Errors::GAME_HAS_INVALID_STATE;
    }
    return Errors::GAME_HAS_INVALID_STATE;
}

} // namespace

Combat::Combat(GameServer& server, std::shared_ptr<const duel::Rules> rules, Setting setting,
               std::function<void(Combat&)> ended)
    : _server(server), _ended(std::move(ended)), _setting(std::move(setting)),
      _duel(std::move(rules), sides()[0].duelist, sides()[1].duelist, _setting.seed),
      _start(platform::Loop::current().now()) {
    _stageEnd = _shownUntil = _start + _setting.preparationMilliseconds;
    if (_setting.preparationMilliseconds > 0)
        schedule();
    else
        open();
}

const Combat::Side& Combat::opponentOf(int userId) const {
    return sides()[sides()[0].info.user_id() == userId ? 1 : 0];
}

Combat::Side& Combat::side(int userId) {
    return _setting.sides[sides()[0].info.user_id() == userId ? 0 : 1];
}

bool Combat::has(int userId) const {
    return std::ranges::any_of(sides(), [&](const Side& each) { return each.info.user_id() == userId; });
}

int Combat::remainingMilliseconds() const {
    return int(std::max<int64_t>(0, _stageEnd - platform::Loop::current().now()));
}

// --- What players ask for ---

void Combat::tellState(int userId, combat::GameInfo& info) {
    const bool isUnderWay = _stage == Stage::FIGHTING;
    for (const auto& each : sides()) {
        auto& player = *info.add_players();
        CombatMessages::fillDuelist(_duel.duelist(each.info.user_id()), player);
        player.set_state(isUnderWay ? combat::playerInfo::State::ALIVE
                                    : combat::playerInfo::State::NOT_READY_TO_COMBAT);
        *player.mutable_user_info() = each.info;
    }
    CombatMessages::fillField(_duel.field(), *info.mutable_field());
    info.set_current_user_id(_duel.ownerId());
    info.set_turn_number(_duel.turnNumber());
    info.set_current_phase(isUnderWay ? CombatPhase::CPH_USER_ACTION : CombatPhase::CPH_NO_PHASE);
    info.set_turn_backtimer(remainingMilliseconds());
    if (campaignId())
        info.set_combat_id(campaignId());
    if (isUnderWay) { // The phase of the state itself is not shown to who comes back.
        const auto phase = CombatMessages::phase(CombatPhase::CPH_USER_ACTION, remainingMilliseconds(),
                                                 {.userId = _duel.ownerId(), .turnNumber = _duel.turnNumber()});
        _server.tell(userId, combat::ModId::MODULE_ID, EventIds::COMBAT_PHASE, &phase);
    }
}

int Combat::setReady(int userId) {
    if (_stage != Stage::GATHERING)
        return combat::readyToCombat::Errors::GAME_HAS_INVALID_STATE;
    side(userId).isReady = true;
    if (std::ranges::all_of(sides(), [](const Side& each) { return each.isReady || !each.isHuman(); }))
        begin();
    return 0;
}

int Combat::swap(int userId, duel::Position moved, duel::Position other) {
    if (_stage != Stage::FIGHTING)
        return combat::doTurn::Errors::INCORRECT_PHASE;
    if (const auto refusal = _duel.checkSwap(userId, moved, other); refusal != duel::Refusal::NONE)
        return codeOf(refusal);
    side(userId).passedTurns = 0;
    const auto turn = _duel.swap(moved, other);
    awaitPlayback(Playback::of(turn));
    tell(EventIds::TURN_DONE, CombatMessages::turn(turn));
    endTurn();
    return 0;
}

int Combat::cast(int userId, const duel::SpellKey& key, duel::Position position) {
    if (_stage != Stage::FIGHTING)
        return combat::doTurn::Errors::INCORRECT_PHASE;
    if (const auto refusal = _duel.checkCast(userId, key, position); refusal != duel::Refusal::NONE)
        return codeOf(refusal);
    side(userId).passedTurns = 0;
    _hasOwnerActed = true;
    const auto cast = _duel.cast(key, position);
    awaitPlayback(Playback::of(cast));
    tell(EventIds::SPELL_CASTED, CombatMessages::cast(cast));
    if (_duel.isOver())
        endTurn();
    return 0;
}

void Combat::expressEmotion(int userId, int emotionId) {
    combat::OpponentExpressesEmotionEvent event;
    event.set_emotion_id(emotionId);
    _server.tell(opponentOf(userId).info.user_id(), combat::ModId::MODULE_ID, EventIds::OPPONENT_EXPRESSES_EMOTION,
                 &event);
}

void Combat::surrender(int userId) {
    if (_stage == Stage::OVER)
        return;
    _duel.surrender(userId);
    endTurn();
}

void Combat::skipTurn() {
    if (_stage == Stage::FIGHTING)
        endTurn();
}

// --- The order of a duel ---

void Combat::open() {
    _stage = Stage::GATHERING;
    _stageEnd = platform::Loop::current().now() + GATHERING_TIME;
    tell(EventIds::COMBAT_STARTED, combat::CombatStartedEvent());
    schedule();
}

void Combat::begin() {
    _stage = Stage::FIGHTING;
    const int first = _duel.ownerId();
    awaitPlayback(Playback::BEGINNING);
    tell(EventIds::PLAYERS_ARE_READY, CombatMessages::start(first, _duel.start()));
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
    _stageEnd = _shownUntil + TURN_TIME;
    tellPhase(CombatPhase::CPH_USER_ACTION, {.userId = changes.userId, .turnNumber = changes.turnNumber});
    if (!side(changes.userId).isHuman())
        _machineMoment = _shownUntil + 2'000;
    schedule();
}

void Combat::endTurn() {
    if (!_duel.isOver()) {
        const auto changes = _duel.endTurn();
        awaitPlayback(Playback::of(changes));
        tellPhase(CombatPhase::CPH_END_TURN, changes);
    }
    if (!_duel.isOver()) {
        beginTurn();
        return;
    }
    if (_stage != Stage::OVER) {
        _stage = Stage::OVER;
        schedule();
    }
}

void Combat::pass() {
    Side& owner = side(_duel.ownerId());
    if (!_hasOwnerActed && ++owner.passedTurns == MOST_PASSED_TURNS)
        _duel.surrender(owner.info.user_id());
    endTurn();
}

void Combat::actForMachine() {
    for (int i = 0; i < 72; ++i) {
        const duel::Position place{i / 2 % duel::Field::SIZE, i / 2 / duel::Field::SIZE};
        const duel::Position next = i % 2 ? duel::Position{place.x + 1, place.y} : duel::Position{place.x, place.y + 1};
        if (swap(_duel.ownerId(), place, next) == 0)
            return;
    }
}

bool Combat::isAnybodyGone() {
    const int64_t now = platform::Loop::current().now();
    for (const auto& each : sides()) {
        const int id = each.info.user_id();
        if (each.isHuman() && now - std::max(_start, _server.lastSignOf(id)) >= ABSENCE) {
            surrender(id);
            return true;
        }
    }
    return false;
}

void Combat::schedule() {
    auto& loop = platform::Loop::current();
    int64_t moment = _stageEnd + (_stage == Stage::FIGHTING ? GRACE : 0);
    if (_machineMoment)
        moment = std::min(moment, _machineMoment);
    for (const auto& each : sides())
        if (each.isHuman())
            moment = std::min(moment, std::max(_start, _server.lastSignOf(each.info.user_id())) + ABSENCE);
    if (_stage == Stage::OVER)
        moment = loop.now();
    _alarm = loop.at(moment, [this] { handleMoment(); });
}

void Combat::handleMoment() {
    if (_stage == Stage::OVER) {
        _ended(*this);
        return;
    }
    if (isAnybodyGone())
        return;
    const int64_t now = platform::Loop::current().now();
    if (_machineMoment && now >= _machineMoment) {
        _machineMoment = 0;
        actForMachine();
    } else if (now < _stageEnd) {
        schedule();
    } else if (_stage == Stage::PREPARING) {
        open();
    } else if (_stage == Stage::GATHERING) {
        begin();
    } else if (now >= _stageEnd + GRACE) {
        pass();
    } else {
        schedule();
    }
}

// --- Telling ---

void Combat::tell(int eventId, const google::protobuf::Message& event) {
    for (const auto& each : sides())
        if (each.isHuman())
            _server.tell(each.info.user_id(), combat::ModId::MODULE_ID, eventId, &event);
}

void Combat::tellPhase(CombatPhase::Value phase, const duel::PhaseChanges& changes) {
    const int64_t end = phase == CombatPhase::CPH_USER_ACTION ? _stageEnd : _shownUntil;
    tell(EventIds::COMBAT_PHASE, CombatMessages::phase(phase, int(end - platform::Loop::current().now()), changes));
}

void Combat::awaitPlayback(int milliseconds) {
    _shownUntil = std::max(_shownUntil, platform::Loop::current().now()) + milliseconds;
}

} // namespace sandbox::game
