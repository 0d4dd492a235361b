#pragma once

#include "game/animation/BaseAnimationProvider.h"
#include "game/animation/ParticleAnimation.h"

namespace game::animation {

/// An effect of particles: its configuration (".pex") and one picture. It stands alone, or lies in the archive of a
/// skeleton, whose bones carry it.
class ParticleAnimationProvider : public BaseAnimationProvider {
public:
    ParticleAnimationProvider(const std::string& animationId, const platform::ZipArchive& archive);

    std::shared_ptr<IAnimation> create() override { return createParticles(); }
    std::shared_ptr<ParticleAnimation> createParticles();

private:
    static std::string findLast(const platform::ZipArchive& archive, std::string_view extension);

    particles::SystemOptions _options;
};

} // namespace game::animation
