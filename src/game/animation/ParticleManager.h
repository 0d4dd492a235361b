#pragma once

#include "game/animation/ParticleAnimation.h"

namespace game::animation {

/// Brings effects of particles that stand alone, for those who want to colour them.
class ParticleManager {
public:
    using ParticlesCallback = platform::Callback<void(const std::shared_ptr<ParticleAnimation>& particles)>;

    ParticleManager() = delete;

    /// As `AnimationManager::getAnimation`. Null also when the archive holds something else.
    static void getParticles(const std::string& dicLink, const ParticlesCallback& callback);
};

} // namespace game::animation
