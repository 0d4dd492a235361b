/*
 * Plays one particle system and reports its COMPLETE event to whoever called `playState` last. As
 * `start` forgets the callback, `playState` has to come after it.
 */
#include "game/animation/ParticleAnimation.h"

namespace game::animation {

using particles::QuarnParticleSystem;

void ParticleAnimation::initInstance() {
    _particleSystem->addEventListener(QuarnParticleSystem::COMPLETE, {this, &ParticleAnimation::handleComplete});
}

void ParticleAnimation::destroy() {
    // Forgotten first, so that nothing that happens while the system is disposed can reach it.
    _completeCallback = {};
    BaseAnimation::destroy();
    _particleSystem->dispose();
}

const std::vector<std::string>& ParticleAnimation::getStates() const {
    static const std::vector<std::string> none;
    return none;
}

void ParticleAnimation::start(Runs when) {
    if (isDisposed())
        return;
    _completeCallback = {};
    startTime(when);
    _particleSystem->start();
}

void ParticleAnimation::playState(const std::string&, platform::Callback<void()> completeCallback) {
    _completeCallback = std::move(completeCallback);
}

void ParticleAnimation::handleComplete() {
    // Taken out before the call, so the callback may set a new one through `playState`.
    std::exchange(_completeCallback, {})();
}

} // namespace game::animation
