#include "game/combat/model/CombatController.h"

#include "corelib/Logger.h"
#include "display/DisplayObject.h"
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

void CombatController::destroy() {
    _patience.stop();
    _playing.reset();
    _currentPhase = {};
    _phasesQueue.clear();
    _model = nullptr;
}

void CombatController::setView(const std::shared_ptr<ICombatView>& view) {
    _view = view;
}

std::shared_ptr<ICombatView> CombatController::view() const {
    const auto view = _view.lock();
    const auto* object = dynamic_cast<const platform::Object*>(view.get());
    return object && object->isDisposed() ? nullptr : view;
}

/// Another screen may lie above the duel.
bool CombatController::isSeen() const {
    const auto shown = view();
    const auto* object = dynamic_cast<const display::DisplayObject*>(shown.get());
    return !object || object->stage();
}

/// An error of the picture must not stop the duel.
template <class Show>
void CombatController::show(const Show& show) {
    if (const auto shown = _isCatchingUp ? nullptr : view())
        platform::Guard::run([&] { show(*shown); });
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

void CombatController::handleViewEntered() {
    if (_model)
        catchUp();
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
    if (!_model || _isEndShown)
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
    show([&](ICombatView& view) { view.reactToPhase(phase.isLeftPlayerTurn, phase.phaseId); });
    _phasesQueue.push_back(std::move(phase));
}

void CombatController::reactToTurnDone(int actorUserId, Position moved, Position other) {
    if (!_model)
        return;
    if (_model->isLeftPlayer(actorUserId))
        show([](ICombatView& view) { view.clearExcitation(); });
    pushActionToLastPhase({"reactToTurnDone", actorUserId, ActionCellsSwap{moved, other}});
}

void CombatController::reactToSpellCasted(int actorUserId) {
    if (_model && _model->isLeftPlayer(actorUserId) && _ownTurn.castsUntold > 0)
        --_ownTurn.castsUntold;
    show([](ICombatView& view) { view.clearExcitation(); });
}

void CombatController::takeOver(std::shared_ptr<CombatGameModel> truth, const proto::combat::GameInfo& gameInfo) {
    if (!_model || _isEndShown)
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
    show([&](ICombatView& view) { view.showEmotion(false, emotionId); });
}

void CombatController::pushActionToLastPhase(CombatAction action) {
    Logger::logInfo(this, "pushActionToLastPhase()", action.toString());
    if (_model && !_isEndShown)
        lastPhase().actions.push_back(std::move(action));
}

// --- Playing ---

void CombatController::advanceQueue() {
    _mustAdvanceAgain = true;
    if (std::exchange(_isAdvancing, true)) // Somebody further up is at it and goes on.
        return;
    while (std::exchange(_mustAdvanceAgain, false))
        while (playNext()) {
        }
    _isAdvancing = false;
}

/// True when there was something. An error loses that alone, and the duel goes on with the next.
bool CombatController::playNext() {
    if (!_model || _isEndShown || (_playing && !isBlowToBeTold()))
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
    if (!_isCatchingUp) // The end is always shown.
        platform::Guard::run([this] { handleAllShown(); });
    return false;
}

/// What is written of a blow, or answers to it, comes with it: the field may go on for seconds with its signs.
bool CombatController::isBlowToBeTold() const {
    if (!_playing->isStriking || _popsUnderWay > 0 || _currentPhase.actions.empty())
        return false;
    const auto& next = _currentPhase.actions.front().data;
    return std::holds_alternative<ActionCombatMessage>(next) || std::holds_alternative<ActionTriggeredEffect>(next);
}

void CombatController::applyCurrentPhase() {
    Logger::logInfo(this, "applyCurrentPhase()", _currentPhase.toString());
    show([&](ICombatView& view) { view.applyPhase(_currentPhase); });
}

void CombatController::handleAllShown() {
    if (_popsUnderWay == 0) // Whatever got lost on the way: what is shown ends at what the server told.
        for (const bool isLeft : {true, false})
            _model->lazyPlayers().player(isLeft).takeOverSkills(_model->instantPlayers().player(isLeft).userSkills());
    if (!_ownTurn.isSwapUnanswered)
        show([&](ICombatView& view) { view.settleField(_model->field()); });
    if (_end) {
        showEnd();
        return;
    }
    show([&](ICombatView& view) { view.setActionsAllowed(_currentPhase.isUserActionPhase()); });
    clearDoubt();
}

bool CombatController::isFarBehind() const {
    return std::ranges::count_if(_phasesQueue, &PhaseData::isActivePhase) > 2;
}

void CombatController::catchUp() {
    if (!_model || _isEndShown)
        return;
    if (_isAdvancing) { // Within something that is being shown right now.
        display::FrameClock::game().delayCall({this, &CombatController::catchUp});
        return;
    }
    Logger::logInfo(this, "catchUp()");
    _isAdvancing = true; // What the view completes while it clears up waits for us.
    show([](ICombatView& view) { view.skipPlayback(); });
    platform::Guard::run([this] { completeAction(_playingNumber); });
    _isAdvancing = false;

    _isCatchingUp = true;
    advanceQueue();
    _isCatchingUp = false;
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
    const auto step = begin("finalizeCombat", _end->shown);
    show([&](ICombatView& view) { view.endGame(_end->isOpponentDead, step); });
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

/// The action is complete when the last copy of the step is gone, at the latest.
PlaybackStep CombatController::begin(const std::string& source, std::function<void()> shown, double patience) {
    _playing = {source, std::move(shown)};
    const int number = ++_playingNumber;
    const auto giveUp = [this, number] {
        if (!_playing || number != _playingNumber)
            return;
        if (isSeen())
            Logger::logError(this, "never shown: " + _playing->source);
        completeAction(number);
    };
    _patience = display::FrameClock::game().delayCall({this, giveUp}, patience);
    return {source, [self = weak_from_this(), this, number] {
                if (const auto alive = self.lock())
                    completeAction(number);
            }};
}

void CombatController::completeAction(int number) {
    if (!_playing || number != _playingNumber)
        return;
    Logger::logInfo(this, "completeCurrentAction() source: " + _playing->source);
    _patience.stop();
    const auto shown = std::move(_playing->shown);
    _playing.reset();
    if (shown)
        platform::Guard::run(shown);
    advanceQueue();
}

void CombatController::applyToLazyPlayers(
    const std::string& source, const std::shared_ptr<const PlayersChanges>& changes) {
    if (_model)
        _model->lazyPlayers().applyPlayersChanges(source, *changes);
}

/// Nobody waits for what burst stones bring: other changes may overtake it.
PlaybackStep CombatController::makePopStep(
    const std::string& source, const std::shared_ptr<const PlayersChanges>& changes) {
    ++_popsUnderWay;
    return {source, [self = weak_from_this(), this, source, changes] {
                const auto alive = self.lock();
                if (!alive)
                    return;
                --_popsUnderWay;
                applyToLazyPlayers(source, changes);
                if (_popsUnderWay == 0)
                    advanceQueue();
            }};
}

void CombatController::playAction(const CombatAction& action, const ActionPlayerChanges& data) {
    applyToLazyPlayers(action.source, data.playersChanges);
}

void CombatController::playAction(const CombatAction& action, const ActionStartCombat& data) {
    const auto step = begin(action.source, [this, action, data] {
        _model->setPlayersReady();
        applyToLazyPlayers(action.source, data.playersChanges);
    });
    if (!_model->arePlayersReady()) // Told twice, the coin falls once.
        show([&](ICombatView& view) { view.showCombatStart(data.turnOwnerUserId, step); });
}

void CombatController::playAction(const CombatAction& action, const ActionCellsSwap& data) {
    const bool isOwn = _model->isLeftPlayer(action.actorUserId);
    if (isOwn)
        _ownTurn.isSwapUnanswered = false;
    _model->field().swap(data.moved, data.other);
    if (!isOwn) // The user's own was shown when he made it.
        show([&](ICombatView& view) { view.showOpponentSwap(data.moved, data.other); });
}

void CombatController::playAction(const CombatAction& action, const ActionFieldChanges& data) {
    const auto& changes = *data.fieldChanges;
    if (changes.actions().empty())
        return;
    std::vector<PlaybackStep> popSteps(size_t(changes.actions_size()));
    for (int i = 0; i < changes.actions_size(); ++i) {
        if (!changes.actions(i).has_cells_popped())
            continue;
        const std::shared_ptr<const PlayersChanges> popped(
            data.fieldChanges, &changes.actions(i).cells_popped().player_changes());
        popSteps[size_t(i)] = makePopStep(action.source, popped);
    }
    const auto step = begin(action.source, {}, PATIENCE + PATIENCE_FOR_FIELD_ACTION * changes.actions_size());
    _playing->isStriking = _popsUnderWay > 0;
    show([&](ICombatView& view) { view.settleField(_model->field()); });
    if (!_model->field().fits(changes))
        doubt("other stones burst than those that lie there");
    _model->field().apply(changes);
    show([&](ICombatView& view) {
        view.showFieldChanges(action.actorUserId, data.fieldChanges, std::move(popSteps), step);
    });
}

void CombatController::playAction(const CombatAction& action, const ActionSpell& data) {
    const auto step = begin(action.source);
    show([&](ICombatView& view) { view.showSpell(action.actorUserId, data.spellKey, step); });
}

void CombatController::playAction(const CombatAction& action, const ActionAddDelayedSpell& data) {
    _delayedSpells[data.delayedSpellId] = action.actorUserId;
    show([&](ICombatView& view) { view.showDelayedSpell(action.actorUserId, data.spellId, data.delayedSpellId); });
}

void CombatController::playAction(const CombatAction& action, const ActionApplyDelayedSpell& data) {
    _delayedSpells.erase(data.delayedSpellId);
    if (const auto shown = view()) // Its sign goes, also when nobody sees it strike.
        shown->hideDelayedSpell(action.actorUserId, data.delayedSpellId);
}

void CombatController::playAction(const CombatAction& action, const ActionEffectApplied& data) {
    const std::shared_ptr<const PlayersChanges> changes(data.effectApplied, &data.effectApplied->user_changes());
    const auto step =
        begin(action.source, [this, source = action.source, changes] { applyToLazyPlayers(source, changes); });
    show([&](ICombatView& view) {
        view.showEffectApplied(action.actorUserId, data.effectApplied, data.bySpellCast, data.position, step);
    });
}

void CombatController::playAction(const CombatAction&, const ActionTriggeredEffect& data) {
    show([&](ICombatView& view) { view.showTriggeredEffect(data.triggeredEffect); });
    if (auto* player = _model->lazyPlayers().getPlayerByUserId(int(data.triggeredEffect->user_id())))
        player->applyTriggeredEffect(*data.triggeredEffect);
}

void CombatController::playAction(const CombatAction&, const ActionLongEffectChange& data) {
    if (auto* player = _model->lazyPlayers().getPlayerByUserId(data.longEffect->owner_id()))
        player->longEffects().changeLongEffect(*data.longEffect);
}

void CombatController::playAction(const CombatAction& action, const ActionCombatMessage& data) {
    data.messageData->actorIsLeftPlayer = _model->isLeftPlayer(action.actorUserId);
    show([&](ICombatView& view) { view.showCombatMessage(data.messageData); });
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
