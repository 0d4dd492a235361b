/*
 * Shows whose turn it is by playing clips named after a state plus a suffix. A change plays the
 * end of the old state, the start of the new one and then its loop; _leaving, _state and _suffix
 * hold the position in that chain, and handleStepCompleted() moves it on. State changes that come
 * before the animation has loaded are only noted, and applyAnimation() picks them up.
 */
#include "game/combat/animation/CombatStateIndicator.h"

#include "game/combat/animation/CombatSounds.h"
#include "game/dictionary/DictionariesManager.h"

namespace game::combat {

using animation::AnimationManager;
using animation::AnimationPtr;

namespace {

constexpr const char* ANIMATION = "combat.state_indicator";
constexpr int ANIMATION_Y = 122;
constexpr const char* START = "_start";
constexpr const char* LOOP = "_loop";
constexpr const char* END = "_end";

} // namespace

void CombatStateIndicator::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(0, 0);
    setTouchable(false);
    if (const auto link = dic().getAnimation(ANIMATION); !link.empty())
        AnimationManager::getInstance().getAnimation(link, {this, &CombatStateIndicator::applyAnimation});
}

void CombatStateIndicator::destroy() {
    _animation.reset();
    SmartDisplayObjectContainer::destroy();
}

void CombatStateIndicator::applyAnimation(const AnimationPtr& animation) {
    _animation = animation;
    _leaving.clear(); // It was never seen.
    // With nothing on the screen there is nothing to end, so the chain begins with the start of
    // the present state.
    if (_suffix == END)
        _suffix = START;
    playStep();
}

void CombatStateIndicator::changeState(const std::string& stateName) {
    if (!stateName.empty() && stateName != _state)
        play(stateName);
}

void CombatStateIndicator::highlightCurrentState() {
    if (_suffix == LOOP) // One that is coming is seen anyway.
        play(_state);
}

// Taken by value because highlightCurrentState() passes _state itself, which is overwritten here.
// In that case the same state ends, starts and loops again.
void CombatStateIndicator::play(std::string stateName) {
    _leaving = std::exchange(_state, std::move(stateName));
    // From "a" to "b" the clips are "a_end", "b_start" and "b_loop"; with no state before, the
    // first is left out.
    _suffix = _leaving.empty() ? START : END;
    CombatSounds::play(_state == LEFT_PLAYER_TURN ? "battle_move_player" : "battle_move_enemy");
    playStep();
}

void CombatStateIndicator::playStep() {
    if (!_animation || _state.empty())
        return;
    const auto view = _animation->getView();
    // True for the first step and again after hide(), which takes the view away and stops the
    // animation.
    if (!view->parent()) {
        view->setPosition(0, ANIMATION_Y);
        addChild(view);
        _animation->start();
    }
    _animation->playState(
        (_suffix == END ? _leaving : _state) + _suffix, {this, &CombatStateIndicator::handleStepCompleted});
}

void CombatStateIndicator::handleStepCompleted() {
    if (_suffix == LOOP)
        return; // It goes on by itself.
    _suffix = _suffix == END ? START : LOOP;
    playStep();
}

void CombatStateIndicator::hide() {
    // Once the state is empty, changeState() accepts the same name again, and the next one begins
    // with its start.
    _state.clear();
    _suffix.clear();
    if (_animation) {
        _animation->stop();
        _animation->getView()->removeFromParent();
    }
}

} // namespace game::combat
