/*
 * Moves a state on in time and sets the pose from it, then does the same for the armatures nested
 * in its slots. Each of these has a player of its own, made up front, that runs only while its
 * slot shows it. The pose must be set before advanceNested(), which reads from it what the slots
 * show. Until play() has been called, advance() does nothing. Players refer into the data, which
 * must outlive them.
 */
#include "skeleton/Player.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace skeleton {

namespace {

const State* findState(const Armature& armature, std::string_view name) {
    const auto& states = armature.states;
    const auto found =
        std::find_if(states.begin(), states.end(), [&](const auto& state) { return state.name == name; });
    return found == states.end() ? nullptr : &*found;
}

} // namespace

Player::Player(const SkeletonData& data, size_t armature) : _armature(data.armature(armature)), _pose(_armature) {
    // Goes down through all levels, so an armature must not contain itself.
    for (const auto& attachment : _armature.attachments)
        if (attachment.kind == Attachment::Kind::ARMATURE)
            _nested.push_back({&attachment, std::make_unique<Player>(data, attachment.armature)});
}

void Player::play(const State& state) {
    _state = &state;
    _elapsed = 0;
    _passes = 0;
    _time = 0;
    // They count as newly shown then and start again, even if their slot shows them still.
    for (auto& nested : _nested)
        nested.isShown = false;
    _pose.set(_state, _time);
    advanceNested(0);
}

bool Player::advance(double seconds) {
    if (!_state || seconds <= 0)
        return false;
    // Our own pose stays at the end, but nested armatures may go on moving.
    if (_state->passes > 0 && _passes == _state->passes)
        return advanceNested(seconds);
    constexpr double MOST_PASSES = 1e12;
    const double duration = _state->duration;
    if (duration <= 0) {
        // Each call counts as a pass, since there is no duration to measure one by.
        ++_passes; // A still picture.
        return advanceNested(seconds);
    }
    _elapsed += seconds;
    // The limit keeps the conversion within int64_t. With a duration of 2, 5 seconds make 2 passes
    // and a time of 1.
    _passes = int64_t(std::min(_elapsed / duration, MOST_PASSES));
    _time = std::clamp(_elapsed - double(_passes) * duration, 0.0, duration);
    // After the last pass the time would be about 0 and show the beginning again; it has to stay
    // at the end.
    if (_state->passes > 0 && _passes >= _state->passes) {
        _passes = _state->passes;
        _time = duration;
    }
    _pose.set(_state, _time);
    advanceNested(seconds);
    return true;
}

// --- Nested armatures ---

const Player* Player::nested(size_t slot) const {
    const auto* shown = _pose.attachment(slot);
    const auto isShown = [shown](const Nested& nested) { return nested.attachment == shown; };
    const auto found = std::find_if(_nested.begin(), _nested.end(), isShown);
    return found == _nested.end() ? nullptr : found->player.get();
}

bool Player::advanceNested(double seconds) {
    bool isMoving = false;
    for (auto& nested : _nested) {
        const size_t slot = nested.attachment->slot;
        const bool wasShown = std::exchange(nested.isShown, _pose.attachment(slot) == nested.attachment);
        // Hidden ones stand still, and begin anew when they come back.
        if (!nested.isShown)
            continue;
        const double action = _pose.slot(slot)[SlotNumber::ACTION];
        if (!wasShown || nested.action != action) {
            nested.action = action;
            if (const auto* state = stateOf(nested))
                nested.player->play(*state);
            // It began with the key, not with the frame.
            nested.player->advance(secondsSinceKey(slot));
            isMoving = true;
        } else {
            // Unlike ||, this still advances the others once one has moved.
            isMoving |= nested.player->advance(seconds);
        }
    }
    return isMoving;
}

/// What its slot tells it to play, else what it plays by itself, else what we play, else its first one.
const State* Player::stateOf(const Nested& nested) const {
    const auto& armature = nested.player->armature();
    const std::string action = nested.action < 0 ? "" : _armature.actions[size_t(nested.action)];
    // A name that the nested armature doesn't have is passed over for the next one.
    for (const auto& name : {action, nested.attachment->state, armature.firstState, _state->name})
        if (const auto* state = findState(armature, name))
            return state;
    return armature.states.empty() ? nullptr : &armature.states.front();
}

/// Since the slot was last told what to show.
double Player::secondsSinceKey(size_t slot) const {
    // At 1.3 with the last key at 1.0 this gives 0.3; before any key it is the time since the pass
    // began.
    for (const auto& timeline : _state->timelines)
        if (timeline.firstNumber == _armature.numberOfSlot(slot) + SlotNumber::ATTACHMENT)
            if (const auto moment = timeline.keys.find(_time))
                return _time - timeline.keys.time(moment->key);
    return _time;
}

} // namespace skeleton
