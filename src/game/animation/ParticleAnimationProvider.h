/*
 * Reads its effect during construction, so a damaged archive throws there, and then makes
 * animations that share the one picture.
 */
#pragma once

#include "game/animation/BaseAnimationProvider.h"

namespace game::animation {

/// An effect of particles that stands alone.
class ParticleAnimationProvider : public BaseAnimationProvider {
public:
    ParticleAnimationProvider(
        const std::string& animationId, const platform::ZipArchive& archive, display::BlockFormats formats)
        : BaseAnimationProvider(animationId, formats), _effect(readParticles(archive, animationId)) {}

    std::shared_ptr<IAnimation> create() override;

private:
    ParticleEffect _effect;
};

} // namespace game::animation
