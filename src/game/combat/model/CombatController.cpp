#include "game/combat/model/CombatController.h"

#include "corelib/Logger.h"
#include "platform/Guard.h"

#include <algorithm>

namespace game::combat {

using corelib::Logger;

namespace {

// A field with many changes may take its time for each.
constexpr double PATIENCE_FOR_FIELD_ACTION = 3;

} // namespace

// --- The combat ---

void CombatController::initInstance() {
    _playback = platform::create<CombatPlayback>(CombatPlayback::PlayNext{this, &CombatController::playNext});
    _requester = platform::create<CombatRequester>(CombatRequester::Truth{this, &CombatController::takeOver},
        CombatRequester::Handler{this, &CombatController::advanceQueue});
}

void CombatController::destroy() {
    _playback->dispose();
    _requester->dispose();
    _currentPhase = {};
    _phasesQueue.clear();
    _model = nullptr;
}

void CombatController::startGame(std::shared_ptr<CombatGameModel> model, const proto::combat::GameInfo& gameInfo) {
    _model = std::move(model);
    _currentPhase = phaseOf(gameInfo);
    applyCurrentPhase();
    advanceQueue();
    _requester->startGame(_model);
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
        _requester->doubt("an answer has told of a later turn");
    announce(std::move(phase), true);
}

void CombatController::announce(PhaseData phase, bool isToldByEvent) {
    Logger::logInfo(this, "reactToNextPhase()", phase.toString());
    if (phase.isUserActionPhase())
        _requester->handleTurn(!phase.isSameAs(lastPhase()), isToldByEvent);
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
    if (_model && _model->isLeftPlayer(actorUserId))
        _requester->handleSpellTold();
    _playback->show(&ICombatView::clearExcitation);
}

void CombatController::takeOver(const proto::combat::GameInfo& gameInfo) {
    const auto truth = CombatGameModel::createIfSound(gameInfo);
    if (!truth || !isUnderWay()) // It goes on with what is known.
        return;
    auto phase = phaseOf(gameInfo);
    const bool isKnown = phase.isSameAs(lastPhase());
    _requester->handleTruth(*truth, isKnown && phase.isUserActionPhase());
    const bool isFromBeforeTheStart = _model->arePlayersReady() && !truth->arePlayersReady();
    if (!isFromBeforeTheStart && !phase.isBefore(lastPhase())) { // Otherwise events have overtaken the answer.
        _model->instantPlayers().takeOver(truth->instantPlayers());
        if (!isKnown)
            announce(std::move(phase), false);
        pushActionToLastPhase({"takeOver", 0, ActionTakeOver{truth}});
    }
    advanceQueue();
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
    if (!_requester->isSwapAhead())
        _playback->show(&ICombatView::settleField, _model->field());
    if (_end) {
        showEnd();
        return;
    }
    _playback->show(&ICombatView::setActionsAllowed, _currentPhase.isUserActionPhase());
    if (_currentPhase.isUserActionPhase())
        _requester->clearDoubt();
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
        _requester->settleSwap();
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
        _requester->doubt("other stones burst than those that lie there");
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
        _requester->settleSwap(); // Its news is lost. In his turn he may have made it since the question.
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
