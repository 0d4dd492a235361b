/*
 * Plays a queue of field actions one by one and opens the player's input only in between. An added
 * action starts the queue if it is idle; playNext then hands it to the matching play overload,
 * which starts the animation and returns the seconds to wait before the next. Server changes are
 * broken down into such actions, with the caller's step completed by the last of them. The
 * animator and the input work on one shared CellsManager, so what is shown and what can be dragged
 * are the same stones.
 */
#include "game/combat/field/CombatField.h"

#include "corelib/Logger.h"
#include "display/Tween.h"
#include "game/audio/SoundsManager.h"
#include "game/combat/animation/AnimationsController.h"
#include "game/combat/animation/CombatActionManager.h"
#include "game/combat/model/CellMatches.h"
#include "game/combat/model/CombatSkills.h"
#include "game/dictionary/Texts.h"

namespace game::combat {

using corelib::Logger;
using display::FrameClock;
using display::TouchEvent;
using toolkit::SmartDisplayObjectContainer;

namespace {

constexpr double BOARD_MARGIN = 26 * CellView::PICTURE_SCALE;
constexpr double SHADE_MARGIN = 6;

constexpr double APPEAR_SECONDS = 0.8;
constexpr double SHADE_GOES_SECONDS = 0.3;
constexpr double SHADE_COMES_SECONDS = 0.5;
constexpr double MATCH_5_SECONDS = 2;
constexpr double DISAPPEAR_SECONDS = 0.6;

template <class T>
std::string nameOf(const T&) {
    return std::string(platform::shortClassName<T>());
}

} // namespace

void CombatField::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    setOriginalSize(SIZE, SIZE);
    // Invisible until FieldStart fades it in.
    setAlpha(0);
    // The margin is added on both sides and the picture moved back by it, so it stays centred: a
    // margin of 6 makes it 12 wider and puts it at -6, -6.
    const auto addPicture = [this](const char* textureKey, double margin) {
        const auto picture = add<ui::GameImage>(textureKey);
        picture->setSize(SIZE + 2 * margin, SIZE + 2 * margin);
        picture->setPosition(-margin, -margin);
        return picture;
    };
    const auto addLayer = [this] {
        const auto layer = add<SmartDisplayObjectContainer>();
        layer->setSize(SIZE, SIZE);
        return layer;
    };
    // The order of adding is the order of layers: board, stones that come and go, stones at rest,
    // burst effects, and the shade on top of them.
    addPicture("combat.field_bg", BOARD_MARGIN)->setTouchable(false);
    _cellsAppearContainer = add<toolkit::SmartSprite>();
    _cellsAppearContainer->setClip({0, 0, SIZE, SIZE});
    _cellsAppearContainer->setTouchable(false);
    _cellsActiveContainer = addLayer();
    _cellsDestroyEffectContainer = addLayer();
    // Effects lie above the stones and would otherwise take their touches.
    _cellsDestroyEffectContainer->setTouchable(false);
    _opponentTurnCap = addPicture("combat.field_shadow", SHADE_MARGIN);
    _opponentTurnCap->addEventListener(TouchEvent::TOUCH, {this, &CombatField::handleShadeTouch});

    _cells = platform::create<CellsManager>();
    _animator = platform::create<CellsAnimator>(
        _cells, _cellsAppearContainer, _cellsActiveContainer, _cellsDestroyEffectContainer);
    _input = platform::create<SwapInput>(_cells, _cellsActiveContainer,
        platform::Callback<void()>{this,
            [this] {
                hideHint();
                _cells->clearExcitation();
            }},
        SwapInput::SwapHandler{this, &CombatField::handleSwap});
}

void CombatField::destroy() {
    _input->dispose();
    _animator->dispose();
    _hintPointer = nullptr;
    SmartDisplayObjectContainer::destroy();
    // Done last, so whatever the released steps set off meets a field that has already been taken
    // down.
    _actions.clear(); // Who waits for them goes on.
}

void CombatField::startGame(const FieldModel& field, LazyPlayerModel& player,
    const std::shared_ptr<AnimationsController>& animations, const std::shared_ptr<HintPointerSwipe>& hintPointer,
    SwapInput::SwapHandler swapHandler) {
    _isStarted = true;
    _player = std::static_pointer_cast<LazyPlayerModel>(player.shared_from_this());
    _animations = animations;
    _hintPointer = hintPointer;
    _swapHandler = std::move(swapHandler);
    _player->addEventListener(LazyPlayerModel::USER_SKILLS_CHANGED, {this, &CombatField::handleUserSkillsChanged});
    // The event tells only of later changes, so a paralysis that is there from the start is read
    // here.
    handleUserSkillsChanged();
    addFieldAction(FieldStart());
    addFieldAction(FieldFill{field});
}

void CombatField::endGame() {
    // Remembered apart from the queue, so that skipPlayback can bring back a FieldEnd it has
    // thrown away.
    _isEnding = true;
    addFieldAction(FieldEnd());
}

// --- One thing after the other ---

void CombatField::addFieldAction(FieldActionData action) {
    if (isDisposed())
        return;
    // While something plays, adding is all that happens; the running loop or the timer gets to it.
    // Otherwise the action is started before this call returns.
    _actions.push_back(std::move(action));
    if (_isPlaying)
        return;
    // Set before updateInput, which reads it to shut the input, and before playNext, so that
    // actions added during play are queued and do not start a second loop.
    _isPlaying = true;
    updateInput();
    hideHint();
    _cells->clearExcitation();
    _needShowHint = false;
    playNext();
}

/// Actions that take no time follow each other in one loop, whatever they set off.
void CombatField::playNext() {
    while (!isDisposed() && !_actions.empty()) {
        // Taken out of the queue before it is played, because play may itself change the queue, as
        // FieldRefill does.
        const auto action = std::move(_actions.front());
        _actions.pop_front();
        // Any next action counts as the answer to the player's swap. Playing his own FieldSwap
        // sets the flag again.
        _isSwapPending = false;
        Logger::logInfo(this, "executeCellsAction", std::visit([](const auto& it) { return nameOf(it); }, action));
        const double seconds = std::visit([this](const auto& it) { return play(it); }, action);
        if (seconds > 0) {
            _next = FrameClock::game().delayCall({this, &CombatField::playNext}, seconds);
            return;
        }
    }
    if (!isDisposed())
        finishQueue();
}

void CombatField::finishQueue() {
    _isPlaying = false;
    updateInput();
}

void CombatField::showFieldChanges(std::shared_ptr<const proto::combat::FieldChanges> changes,
    const std::vector<PlaybackStep>& popSteps, PlaybackStep step) {
    // Points into the changes but shares ownership of the whole message, so a queued part keeps it
    // alive without a copy.
    const auto part = [&](const auto& message) {
        return std::shared_ptr<const std::decay_t<decltype(message)>>(changes, &message);
    };
    // Pops that follow each other make one wave, and any other action ends it. Popped, popped,
    // added, popped gives wave 1 with two pops, the new cells, then wave 2 with one.
    int wave = 0;
    std::vector<FieldPops::Pop> pops;
    const auto addPops = [&] {
        if (!pops.empty())
            addFieldAction(FieldPops{std::exchange(pops, {}), ++wave});
    };
    for (int i = 0; i < changes->actions_size(); ++i) {
        const auto& action = changes->actions(i);
        if (action.has_cells_popped()) {
            // Steps are counted by action, not by pop; a list that is too short makes at() throw.
            pops.push_back({part(action.cells_popped()), popSteps.at(size_t(i))});
            continue;
        }
        addPops();
        if (action.has_cells_added())
            addFieldAction(FieldNewCells{part(action.cells_added())});
        else if (action.has_cells_changed())
            addFieldAction(FieldChangedCells{part(action.cells_changed())});
        else if (action.has_refill_field())
            addFieldAction(FieldRefill{part(action.refill_field())});
    }
    // A wave at the very end has no later action to send it off.
    addPops();
    if (changes->flags() & proto::combat::fieldChanges::Flags::FLAG_POPPED_IN_ROW)
        addFieldAction(FieldMatch5());
    addFieldAction(FieldChangesEnd{std::move(step)});
}

double CombatField::play(const FieldStart&) {
    FrameClock::game().tween(this, APPEAR_SECONDS).fadeTo(1);
    return APPEAR_SECONDS;
}

double CombatField::play(const FieldFill& fill) {
    const double seconds = _animator->dropIn(fill.field);
    // The event waits until the stones have landed, while the length of the drop goes back to the
    // queue.
    FrameClock::game().delayCall({this, &CombatField::setFilled}, seconds);
    return seconds;
}

void CombatField::setFilled() {
    // The delayed call of a fill and a FieldSettle may both come here for the same stones; only
    // the first sends the event.
    if (std::exchange(_isFilled, true))
        return;
    dispatchEventWith(EVENT_FIELD_FILLED);
}

double CombatField::play(const FieldTurn& turn) {
    // A fade still running would work against the new one.
    FrameClock::game().removeTweens(_opponentTurnCap.get());
    if (turn.isLeftPlayerTurn) {
        FrameClock::game().tween(_opponentTurnCap, SHADE_GOES_SECONDS).fadeTo(0).onComplete(whileAlive([this] {
            // Removed, not just faded out, so that touches reach the stones beneath it.
            removeChild(*_opponentTurnCap);
        }));
        return SHADE_GOES_SECONDS;
    }
    _opponentTurnCap->setAlpha(0);
    addChild(_opponentTurnCap);
    FrameClock::game().tween(_opponentTurnCap, SHADE_COMES_SECONDS).fadeTo(1);
    return SHADE_COMES_SECONDS;
}

double CombatField::play(const FieldSwap& swap) {
    // Keeps the input shut after the swap has been shown, until the next action or an idle settle.
    _isSwapPending = swap.isByLeftPlayer;
    return _animator->swap(swap.moved, swap.other);
}

double CombatField::play(const FieldSwapReturn&) {
    return _animator->returnSwap();
}

double CombatField::play(const FieldPops& pops) {
    const double seconds = _animator->pop(pops);
    dispatchEventWith(EVENT_CELLS_POPPED);
    return seconds;
}

double CombatField::play(const FieldNewCells& added) {
    return _animator->addCells(*added.cells);
}

double CombatField::play(const FieldChangedCells& changed) {
    return _animator->changeCells(*changed.cells);
}

double CombatField::play(const FieldRefill& refill) {
    // Lets setFilled send its event again for the new stones.
    _isFilled = false;
    if (const auto animations = _animations.lock())
        animations->showActionOnField(CombatActionManager::FIELD_REFILL);
    // Put in front, so the new stones fall in right after the old ones are out, ahead of whatever
    // was already waiting.
    _actions.push_front(FieldFill{FieldModel(refill.refill->new_field())});
    return _animator->dropOut();
}

double CombatField::play(const FieldMatch5&) {
    if (const auto animations = _animations.lock())
        animations->showActionOnField(CombatActionManager::FIELD_MATCH5);
    audio::SoundsManager::getInstance().playSoundEffect("battle_skhlop_series");
    return MATCH_5_SECONDS;
}

double CombatField::play(const FieldChangesEnd& end) {
    // Completing the step may add further actions. They join the queue and are played by the same
    // loop, since this one takes no time.
    end.step.complete();
    return 0;
}

double CombatField::play(const FieldEnd&) {
    FrameClock::game().tween(this, DISAPPEAR_SECONDS).fadeTo(0).onComplete({this, [this] { removeFromParent(true); }});
    return DISAPPEAR_SECONDS;
}

// --- When the picture has fallen behind ---

void CombatField::skipPlayback() {
    if (isDisposed())
        return;
    // Otherwise the old timer would still call playNext and cut into whatever is played after the
    // skip.
    _next.stop();
    // Held until the end of this function, so the steps are released only when the field is in
    // order again.
    const auto skipped = std::exchange(_actions, {}); // Who waits for them goes on when we are done.
    // Must be false before FieldEnd is added below, or that would be queued with nobody to play
    // it.
    _isPlaying = false;
    _input->cancel();
    _animator->finish();

    FrameClock::game().removeTweens(this);
    // Fades are replaced by their end state. The shade follows _isActive, which may be ahead of a
    // FieldTurn that was still waiting.
    setAlpha(_isStarted ? 1 : 0);
    FrameClock::game().removeTweens(_opponentTurnCap.get());
    _opponentTurnCap->setAlpha(1);
    if (_isActive)
        removeChild(*_opponentTurnCap);
    else
        addChild(_opponentTurnCap);

    // The end was thrown away with the queue and is started anew, so the field still fades and
    // goes.
    if (_isEnding)
        addFieldAction(FieldEnd());
    else
        finishQueue();
}

// While actions play, the comparison waits behind them, because the stones are not yet where these
// will bring them. With nothing playing before startGame, the call does nothing.
void CombatField::settle(const FieldModel& field) {
    if (_isPlaying)
        _actions.push_back(FieldSettle{field});
    else if (_isStarted && !isDisposed()) { // Not as an action: the player may be dragging a stone.
        play(FieldSettle{field});
        _isSwapPending = false; // Nobody waits for its news any more.
        updateInput();
    }
}

double CombatField::play(const FieldSettle& settle) {
    _animator->settle(settle.field);
    // A skipped fill may not have reported yet, and the stones are there now.
    setFilled();
    return 0;
}

// --- The player ---

void CombatField::setActive(bool isActive) {
    Logger::logInfo(this, "set isActive", _isActive, isActive);
    if (_isActive == isActive)
        return;
    // The flag changes at once, the shade only when the queue gets to it. The input stays shut
    // until then, as it needs an idle queue.
    _isActive = isActive;
    _needShowHint = false;
    addFieldAction(FieldTurn{isActive});
}

void CombatField::updateInput() {
    const bool canSwap = _isActive && !_isPlaying && !_isSwapPending && !_isParalysed;
    if (canSwap != _input->isEnabled())
        _input->setEnabled(canSwap);
    // A hint asked for while the input was shut is made up for here.
    if (canSwap && _needShowHint)
        showHint();
}

void CombatField::handleSwap(Position moved, Position other) {
    // The handler comes first, so anything it adds to the queue is played ahead of the swap.
    _swapHandler(moved, other);
    addFieldAction(FieldSwap{moved, other, true});
}

void CombatField::setAiming(bool isAiming) {
    _isAiming = isAiming;
    setTouchable(!isAiming);
    if (isAiming) {
        deselect();
        // A hint that is showing, or still wanted, is remembered and comes back when the aiming
        // ends.
        _needShowHint = _needShowHint || (_hintPointer && _hintPointer->visible());
        hideHint();
    } else if (_needShowHint) {
        showHint();
    }
}

void CombatField::showHint() {
    // If it can't be shown now, the wish is kept; updateInput or the end of aiming calls again.
    // Once shown, or if no swap is possible, it is dropped.
    _needShowHint = !_input->isEnabled() || _isAiming;
    if (_needShowHint)
        return;
    const CellMatches matches = _cells->matches();
    const auto hint = matches.findBestHint(getParameterInt("combat.hint_preferred_cell_id"));
    if (!hint)
        return;
    _cells->exciteHint(matches.findForSwap(hint->to, hint->from));
    if (_hintPointer)
        _hintPointer->startHintAnimationCells(*_cells->getCellView(hint->to), *_cells->getCellView(hint->from));
}

// Leaves _needShowHint alone, so setAiming can hide the hint without losing the wish for it.
void CombatField::hideHint() {
    _cells->clearHintExcitation();
    if (_hintPointer)
        _hintPointer->stopHintAnimation();
}

void CombatField::handleShadeTouch(TouchEvent& event) {
    // Only the start of a touch counts, so dragging over the shade sends one event.
    if (event.touch().phase == display::TouchPhase::BEGAN)
        dispatchEventWith(EVENT_TOUCHED_ON_ENEMY_TURN);
}

void CombatField::handleUserSkillsChanged() {
    const int paralysis = _player->getUserSkillValue(CombatSkills::PARALYSIS);
    // Only crossing zero matters: going from 3 to 2 changes nothing, from 2 to 0 lifts the
    // paralysis.
    if ((paralysis > 0) == _isParalysed)
        return;
    Logger::logInfo(this, "showUserSkillsChange()", "deltaParalysis: " + std::to_string(paralysis));
    _isParalysed = paralysis > 0;
    if (const auto animations = _animations.lock()) {
        if (_isParalysed)
            animations->showActionOnField(CombatActionManager::FIELD_PARALYSIS);
        else
            animations->hideActionOnField(CombatActionManager::FIELD_PARALYSIS);
    }
    updateInput();
}

} // namespace game::combat
