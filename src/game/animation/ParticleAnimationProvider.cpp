/*
 * Gives each animation a particle system of its own; `makeTextures` must have run before.
 */
#include "game/animation/ParticleAnimationProvider.h"

#include "game/animation/ParticleAnimation.h"

namespace game::animation {

std::shared_ptr<IAnimation> ParticleAnimationProvider::create() {
    return platform::create<ParticleAnimation>(animationId(), createParticles(_effect));
}

} // namespace game::animation
