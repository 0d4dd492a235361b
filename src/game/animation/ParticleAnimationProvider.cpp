#include "game/animation/ParticleAnimationProvider.h"

#include "platform/Error.h"

namespace game::animation {

using particles::QuarnParticleSystem;

std::string ParticleAnimationProvider::findLast(const platform::ZipArchive& archive, std::string_view extension) {
    std::string last;
    for (const auto& [name, bytes] : archive.entries())
        if (name.ends_with(extension) && !isHidden(name))
            last = name;
    return last;
}

ParticleAnimationProvider::ParticleAnimationProvider(const std::string& animationId,
                                                     const platform::ZipArchive& archive)
    : BaseAnimationProvider(animationId) {
    const auto* configuration = contentOf(archive, findLast(archive, ".pex"));
    if (!configuration)
        throw platform::Error("Empty archive for animation: " + animationId);
    _options = particles::SystemOptions::read(*configuration, nullptr);
    // Whoever shows it says where.
    _options.sourceX = _options.sourceY = 0;
    addPicture(archive, findLast(archive, ".png"));
    if (_options.maxParticles > QuarnParticleSystem::CAPACITY_LIMIT)
        complain("Particle system \"" + animationId + "\" contains " + std::to_string(_options.maxParticles) +
                 " particles. Limited to: " + std::to_string(QuarnParticleSystem::CAPACITY_LIMIT) + ".");
}

std::shared_ptr<ParticleAnimation> ParticleAnimationProvider::createParticles() {
    _options.frames = {texture(0)};
    return platform::create<ParticleAnimation>(animationId(), platform::create<QuarnParticleSystem>(_options));
}

} // namespace game::animation
