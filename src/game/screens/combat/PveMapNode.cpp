#include "game/screens/combat/PveMapNode.h"

#include "display/FrameClock.h"
#include "game/audio/SoundsManager.h"
#include "game/combat/model/PveManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/campaign.pb.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

using combat::PveManager;
using toolkit::Anchor;

namespace {

constexpr double SIZE = 100;
constexpr double AVAILABLE_ANIMATION_DELAY = 1; // After the one that has been won.

} // namespace

void PveMapNode::createChildren() {
    ButtonComponent::createChildren();
    _point = dic().getPvePointType(_pveCombat->point_id());
    const auto box = add<toolkit::SimpleGroup>();
    box->setSize(SIZE, SIZE);
    _marker = box->add<ui::RecordImage>();
    _marker->center();
    _animation = box->add<animation::AnimationContainer>();
    _animation->center();
}

void PveMapNode::initInstance() {
    ButtonComponent::initInstance();
    place(Anchor::TOP_LEFT, {.left = _pveCombat->point().x() - SIZE / 2, .top = _pveCombat->point().y() - SIZE / 2});
    updateState();
}

PveMapNode::State PveMapNode::currentState() const {
    const auto& campaign = PveManager::getInstance();
    const int id = _pveCombat->combat_id();
    return !campaign.isCombatUnlocked(id)   ? State::LOCKED
           : campaign.isCombatCompleted(id) ? State::COMPLETED
                                            : State::AVAILABLE;
}

void PveMapNode::applyState(State state) {
    _state = state;
    setEnabled(state != State::LOCKED);
    setVisible(state != State::LOCKED);
    if (_point)
        _marker->setLink(state == State::COMPLETED ? _point->completed_picture() : _point->uncompleted_picture());
}

void PveMapNode::updateStateAnimated() {
    const State state = currentState();
    if (state == _state)
        return;
    if (state == State::LOCKED || !_point || !_point->has_animation())
        applyState(state);
    else if (state == State::AVAILABLE)
        display::FrameClock::game().delayCall(
            {this, [this] { playAnimation(State::AVAILABLE); }}, AVAILABLE_ANIMATION_DELAY);
    else
        playAnimation(state);
}

void PveMapNode::playAnimation(State state) {
    const bool isOpening = state == State::AVAILABLE;
    _animation->setAnimationDicLink(_point->animation());
    _animation->play({.state = isOpening ? "open" : "passed",
        .startCallback = whileAlive([this, state, isOpening] {
            applyState(state);
            _marker->setVisible(false);
            audio::SoundsManager::getInstance().playSoundEffect(
                isOpening ? "pve_combat_available" : "pve_combat_completed");
        }),
        .completeCallback = whileAlive([this, state] { // Also when there is no such animation.
            _animation->stop();
            applyState(state);
        })});
}

} // namespace game::screens
