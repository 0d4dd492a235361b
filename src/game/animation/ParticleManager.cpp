/*
 * Asks the animation manager for an animation and narrows it to particles.
 */
#include "game/animation/ParticleManager.h"

#include "game/animation/AnimationManager.h"

namespace game::animation {

void ParticleManager::getParticles(const std::string& dicLink, const ParticlesCallback& callback) {
    AnimationManager::getInstance().getAnimation(dicLink, [callback](const AnimationPtr& animation) {
        // The cast leaves null as null and turns other kinds into null, so callers check once.
        callback(std::dynamic_pointer_cast<ParticleAnimation>(animation));
    });
}

} // namespace game::animation
