#include "game/combat/model/CombatController.h"

#include "corelib/Logger.h"
#include "game/combat/model/CellMatches.h"
#include "game/core/GameErrorsProcessor.h"
#include "platform/Guard.h"

#include <algorithm>

namespace game::combat {

using corelib::Logger;

namespace {

// A field with many changes may take its time for each.
constexpr double PATIENCE_FOR_FIELD_ACTION = 3;
constexpr int MOST_QUESTIONS = 3; ///< In a turn: the server may never agree with itself.

proto::combat::Position messageOf(Position place) {
    proto::combat::Position message;
    message.set_x(place.x);
    message.set_y(place.y);
    return message;
}

} // namespace

// --- The combat ---

void CombatController::initInstance() {
    _playback = platform::create<CombatPlayback>(CombatPlayback::PlayNext{this, &CombatController::playNext});
}

void CombatController::destroy() {
    _playback->dispose();
    _currentPhase = {};
    _phasesQueue.clear();
    _model = nullptr;
}

void CombatController::startGame(std::shared_ptr<CombatGameModel> model, const proto::combat::GameInfo& gameInfo) {
    _model = std::move(model);
    _currentPhase = phaseOf(gameInfo);
    applyCurrentPhase();
    advanceQueue();
    reportReady(*_model);
}

/// Again when the server, asked later, still waits for him: a server that is about to stop refuses whatever it likes.
/// By the time it hears so the duel may have begun or ended, which it tells by itself.
void CombatController::reportReady(const CombatGameModel& truth) {
    using Errors = proto::combat::readyToCombat::Errors;
    if (truth.lazyPlayers().leftPlayer().state() == proto::combat::playerInfo::State::NOT_READY_TO_COMBAT)
        ServerRequester::ask<proto::combat::readyToCombat>({}, {},
            {.expected = {Errors::GAME_NOT_FOUND, Errors::GAME_HAS_INVALID_STATE, Errors::PLAYER_HAS_INVALID_STATE}});
}

PhaseData CombatController::makePhase(
    int phaseId, int turnOwnerUserId, int remainingMilliseconds, int turnNumber) const {
    return {.phaseId = phaseId,
        .isLeftPlayerTurn = _model->isLeftPlayer(turnOwnerUserId),
        .turnNumber = turnNumber,
        .timeData = corelib::CountdownData(remainingMilliseconds / 1000)};
}

PhaseData CombatController::phaseOf(const proto::combat::GameInfo& gameInfo) const {
    return makePhase(
        int(gameInfo.current_phase()), gameInfo.current_user_id(), gameInfo.turn_backtimer(), gameInfo.turn_number());
}

// --- What the server reports ---

void CombatController::reactToNextPhase(int phaseId, int turnOwnerUserId, int remainingMilliseconds, int turnNumber) {
    if (!isUnderWay())
        return;
    auto phase = makePhase(phaseId, turnOwnerUserId, remainingMilliseconds, turnNumber);
    if (phase.isBefore(lastPhase()))
        doubt("an answer has told of a later turn");
    announce(std::move(phase));
    _ownTurn.isToldByEvent |= lastPhase().isUserActionPhase();
}

void CombatController::announce(PhaseData phase) {
    Logger::logInfo(this, "reactToNextPhase()", phase.toString());
    if (phase.isUserActionPhase() && !phase.isSameAs(lastPhase()))
        _ownTurn = {}; // Whatever has become of his moves in the last one.
    _playback->show(&ICombatView::reactToPhase, phase.isLeftPlayerTurn, phase.phaseId);
    _phasesQueue.push_back(std::move(phase));
}

void CombatController::reactToTurnDone(int actorUserId, Position moved, Position other) {
    if (!_model)
        return;
    if (_model->isLeftPlayer(actorUserId))
        _playback->show(&ICombatView::clearExcitation);
    pushActionToLastPhase({"reactToTurnDone", actorUserId, ActionCellsSwap{moved, other}});
}

void CombatController::reactToSpellCasted(int actorUserId) {
    if (_model && _model->isLeftPlayer(actorUserId) && _ownTurn.castsUntold > 0)
        --_ownTurn.castsUntold;
    _playback->show(&ICombatView::clearExcitation);
}

void CombatController::takeOver(std::shared_ptr<CombatGameModel> truth, const proto::combat::GameInfo& gameInfo) {
    if (!isUnderWay())
        return;
    auto phase = phaseOf(gameInfo);
    const bool isKnown = phase.isSameAs(lastPhase());
    _isInDoubt = !isKnown || !hasHeardAll();
    reportReady(*truth);
    const bool isFromBeforeTheStart = _model->arePlayersReady() && !truth->arePlayersReady();
    if (!isFromBeforeTheStart && !phase.isBefore(lastPhase())) { // Otherwise events have overtaken the answer.
        _model->instantPlayers().takeOver(truth->instantPlayers());
        if (!isKnown)
            announce(std::move(phase));
        pushActionToLastPhase({"takeOver", 0, ActionTakeOver{std::move(truth)}});
    }
    advanceQueue();
}

void CombatController::doubt(std::string_view reason) {
    Logger::logWarning(this, "the server's duel is another one: " + std::string(reason));
    _isInDoubt = true;
}

/// A server may be slow to tell what its answers hold already. But in the user's turn nothing happens that he hasn't
/// done.
bool CombatController::hasHeardAll() {
    return lastPhase().isUserActionPhase() && _ownTurn.isToldByEvent && !_ownTurn.isSwapUnanswered &&
           _ownTurn.castsUntold == 0;
}

void CombatController::clearDoubt() {
    if (!_isInDoubt || !hasHeardAll() || _ownTurn.questions == MOST_QUESTIONS)
        return;
    _isInDoubt = false;
    ++_ownTurn.questions;
    const auto handleAnswer = [this](const proto::combat::getGameInfo::Response& answer) {
        if (auto truth = CombatGameModel::createIfSound(answer.game_info()))
            takeOver(std::move(truth), answer.game_info());
    };
    ServerRequester::ask<proto::combat::getGameInfo>(
        {}, {this, handleAnswer}, {}, {.isQuiet = true, .isOptional = true});
}

void CombatController::reactToOpponentEmotion(int emotionId) {
    _playback->show(&ICombatView::showEmotion, false, emotionId);
}

void CombatController::pushActionToLastPhase(CombatAction action) {
    Logger::logInfo(this, "pushActionToLastPhase()", action.toString());
    if (isUnderWay())
        lastPhase().actions.push_back(std::move(action));
}

// --- Playing ---

/// True when there was something. An error loses that alone, and the duel goes on with the next.
bool CombatController::playNext() {
    if (!isUnderWay() || (_playback->isPlaying() && !isBlowToBeTold()))
        return false;
    if (!_currentPhase.actions.empty()) {
        auto action = std::move(_currentPhase.actions.front());
        _currentPhase.actions.pop_front();
        platform::Guard::run([&] { play(std::move(action)); });
        return true;
    }
    if (!_phasesQueue.empty()) {
        _currentPhase = std::move(_phasesQueue.front());
        _phasesQueue.pop_front();
        platform::Guard::run([this] {
            _model->setPlayersReady(); // Also when nobody said so: the turns have begun.
            applyCurrentPhase();
        });
        return true;
    }
    if (!_playback->isSkipping()) // The end is always shown.
        platform::Guard::run([this] { handleAllShown(); });
    return false;
}

/// What is written of a blow, or answers to it, comes with it: the field may go on for seconds with its signs.
bool CombatController::isBlowToBeTold() const {
    if (!_isStriking || _popsUnderWay > 0 || _currentPhase.actions.empty())
        return false;
    const auto& next = _currentPhase.actions.front().data;
    return std::holds_alternative<ActionCombatMessage>(next) || std::holds_alternative<ActionTriggeredEffect>(next);
}

void CombatController::applyCurrentPhase() {
    Logger::logInfo(this, "applyCurrentPhase()", _currentPhase.toString());
    _playback->show(&ICombatView::applyPhase, _currentPhase);
}

void CombatController::handleAllShown() {
    if (_popsUnderWay == 0) // Whatever got lost on the way: what is shown ends at what the server told.
        for (const bool isLeft : {true, false})
            _model->lazyPlayers().player(isLeft).takeOverSkills(_model->instantPlayers().player(isLeft).userSkills());
    if (!_ownTurn.isSwapUnanswered)
        _playback->show(&ICombatView::settleField, _model->field());
    if (_end) {
        showEnd();
        return;
    }
    _playback->show(&ICombatView::setActionsAllowed, _currentPhase.isUserActionPhase());
    clearDoubt();
}

bool CombatController::isFarBehind() const {
    return std::ranges::count_if(_phasesQueue, &PhaseData::isActivePhase) > 2;
}

void CombatController::catchUp() {
    if (!isUnderWay())
        return;
    if (!_playback->skip()) {
        display::FrameClock::game().delayCall({this, &CombatController::catchUp});
        return;
    }
    applyCurrentPhase();
    advanceQueue();
}

void CombatController::finish(bool isOpponentDead, Handler shown) {
    _end = {isOpponentDead, std::move(shown)};
    advanceQueue();
}

void CombatController::showEnd() {
    Logger::logInfo(this, "finalizeCombat()", "isOpponentDead:", _end->isOpponentDead);
    _isEndShown = true;
    const auto step = _playback->begin("finalizeCombat", _end->shown);
    _playback->show(&ICombatView::endGame, _end->isOpponentDead, step);
}

// --- The user's own moves ---

void CombatController::swap(Position moved, Position other, Handler refused) {
    _ownTurn.isSwapUnanswered = true;
    proto::combat::doTurn::Request request;
    *request.mutable_pos1() = messageOf(moved);
    *request.mutable_pos2() = messageOf(other);
    ServerRequester::ask<proto::combat::doTurn>(request, {},
        whileAlive([this, moved, other, refused = std::move(refused)](int errorCode) {
            _ownTurn.isSwapUnanswered = false;
            refused();
            if (!core::GameErrorsProcessor::getInstance().checkForServerErrors(errorCode) && _model) {
                const CellMatches matches([this](Position place) { return _model->field().cellId(place); });
                if (!matches.findForSwap(moved, other).empty()) // Otherwise he has tried it all the same.
                    doubt("a swap that makes a line was refused");
            }
            advanceQueue(); // The truth may have come before the refusal.
        }),
        {.isQuiet = true, .isUrgent = true});
}

void CombatController::castSpell(
    const proto::combat::SpellKey& spellKey, Position position, Handler succeeded, Handler failed) {
    ++_ownTurn.castsUntold;
    proto::combat::castSpell::Request request;
    *request.mutable_spell_key() = spellKey;
    *request.mutable_position() = messageOf(position);
    ServerRequester::ask<proto::combat::castSpell>(request, std::move(succeeded),
        whileAlive([this, failed = std::move(failed)] {
            _ownTurn.castsUntold = 0;
            failed();
            doubt("a spell that is ready was refused");
            advanceQueue();
        }),
        {.isQuiet = true, .isUrgent = true});
}

void CombatController::expressEmotion(int emotionId) {
    proto::combat::expressEmotion::Request request;
    request.set_emotion_id(emotionId);
    ServerRequester::ask<proto::combat::expressEmotion>(request, {}, {}, {.isQuiet = true, .isOptional = true});
}

// --- Actions ---

void CombatController::play(CombatAction action) {
    Logger::logInfo(this, "applyCurrentAction()", action.toString());
    action.source += "/applyCurrentAction";
    std::visit([&](const auto& data) { playAction(action, data); }, action.data);
}

/// Nobody waits for what burst stones bring: other changes may overtake it.
PlaybackStep CombatController::makePopStep(
    const std::string& source, const std::shared_ptr<const PlayersChanges>& changes) {
    ++_popsUnderWay;
    const auto arrive = [this, source, changes] {
        --_popsUnderWay;
        _model->lazyPlayers().applyPlayersChanges(source, *changes);
        if (_popsUnderWay == 0)
            advanceQueue();
    };
    return {source, platform::Callback<void()>(this, arrive)};
}

void CombatController::playAction(const CombatAction& action, const ActionPlayerChanges& data) {
    _model->lazyPlayers().applyPlayersChanges(action.source, *data.playersChanges);
}

void CombatController::playAction(const CombatAction& action, const ActionStartCombat& data) {
    const auto step = _playback->begin(action.source, [this, action, data] {
        _model->setPlayersReady();
        _model->lazyPlayers().applyPlayersChanges(action.source, *data.playersChanges);
    });
    if (!_model->arePlayersReady()) // Told twice, the coin falls once.
        _playback->show(&ICombatView::showCombatStart, data.turnOwnerUserId, step);
}

void CombatController::playAction(const CombatAction& action, const ActionCellsSwap& data) {
    const bool isOwn = _model->isLeftPlayer(action.actorUserId);
    if (isOwn)
        _ownTurn.isSwapUnanswered = false;
    _model->field().swap(data.moved, data.other);
    if (!isOwn) // The user's own was shown when he made it.
        _playback->show(&ICombatView::showOpponentSwap, data.moved, data.other);
}

void CombatController::playAction(const CombatAction& action, const ActionFieldChanges& data) {
    const auto& changes = *data.fieldChanges;
    if (changes.actions().empty())
        return;
    std::vector<PlaybackStep> popSteps;
    for (const auto& each : changes.actions()) {
        popSteps.emplace_back();
        if (each.has_cells_popped())
            popSteps.back() = makePopStep(action.source, {data.fieldChanges, &each.cells_popped().player_changes()});
    }
    const auto step = _playback->begin(
        action.source, [this] { _isStriking = false; }, PATIENCE_FOR_FIELD_ACTION * changes.actions_size());
    _isStriking = _popsUnderWay > 0;
    _playback->show(&ICombatView::settleField, _model->field());
    if (!_model->field().fits(changes))
        doubt("other stones burst than those that lie there");
    _model->field().apply(changes);
    _playback->show(&ICombatView::showFieldChanges, action.actorUserId, data.fieldChanges, std::move(popSteps), step);
}

void CombatController::playAction(const CombatAction& action, const ActionSpell& data) {
    const auto step = _playback->begin(action.source);
    _playback->show(&ICombatView::showSpell, action.actorUserId, data.spellKey, step);
}

void CombatController::playAction(const CombatAction& action, const ActionAddDelayedSpell& data) {
    _delayedSpells[data.delayedSpellId] = action.actorUserId;
    _playback->show(&ICombatView::showDelayedSpell, action.actorUserId, data.spellId, data.delayedSpellId);
}

void CombatController::playAction(const CombatAction& action, const ActionApplyDelayedSpell& data) {
    _delayedSpells.erase(data.delayedSpellId);
    // Its sign goes, though nobody may see it strike.
    _playback->tell(&ICombatView::hideDelayedSpell, action.actorUserId, data.delayedSpellId);
}

void CombatController::playAction(const CombatAction& action, const ActionEffectApplied& data) {
    const auto step = _playback->begin(action.source, [this, source = action.source, effect = data.effectApplied] {
        _model->lazyPlayers().applyPlayersChanges(source, effect->user_changes());
    });
    _playback->show(
        &ICombatView::showEffectApplied, action.actorUserId, data.effectApplied, data.bySpellCast, data.position, step);
}

void CombatController::playAction(const CombatAction&, const ActionTriggeredEffect& data) {
    _playback->show(&ICombatView::showTriggeredEffect, data.triggeredEffect);
    if (auto* player = _model->lazyPlayers().getPlayerByUserId(int(data.triggeredEffect->user_id())))
        player->applyTriggeredEffect(*data.triggeredEffect);
}

void CombatController::playAction(const CombatAction&, const ActionLongEffectChange& data) {
    if (auto* player = _model->lazyPlayers().getPlayerByUserId(data.longEffect->owner_id()))
        player->longEffects().changeLongEffect(*data.longEffect);
}

void CombatController::playAction(const CombatAction& action, const ActionCombatMessage& data) {
    data.messageData->actorIsLeftPlayer = _model->isLeftPlayer(action.actorUserId);
    _playback->show(&ICombatView::showCombatMessage, data.messageData);
}

void CombatController::playAction(const CombatAction&, const ActionTakeOver& data) {
    const FieldModel& field = data.truth->field();
    if (field != _model->field() && !_currentPhase.isUserActionPhase())
        _ownTurn.isSwapUnanswered = false; // Its news is lost. In his turn he may have made it since the question.
    _model->field() = field;
    auto struck = _delayedSpells;
    for (const bool isLeft : {true, false}) {
        const auto& truth = data.truth->lazyPlayers().player(isLeft);
        _model->lazyPlayers().player(isLeft).longEffects().takeOver(truth.longEffects());
        for (const auto& spell : truth.delayedSpells())
            struck.erase(int(spell.delayed_spell_id()));
    }
    for (const auto& [id, casterId] : struck)
        playAction({"takeOver", casterId, {}}, ActionApplyDelayedSpell{id});
}

} // namespace game::combat
