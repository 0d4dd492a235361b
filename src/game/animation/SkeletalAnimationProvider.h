#pragma once

#include "game/animation/BaseAnimationProvider.h"
#include "game/animation/BoneWithParticles.h"

#include <map>

namespace game::animation {

/// A skeleton in either format, and archives of particles that its bones may carry.
class SkeletalAnimationProvider : public BaseAnimationProvider {
public:
    SkeletalAnimationProvider(
        const std::string& animationId, const platform::ZipArchive& archive, display::BlockFormats formats);

    std::shared_ptr<IAnimation> create() override;

private:
    void readInnerArchives(const platform::ZipArchive& archive);
    void findBones();

    std::shared_ptr<const skeleton::SkeletonData> _data;
    size_t _page = 0;
    std::map<std::string, ParticleEffect> _effects; ///< By the inner archive's name.
    std::vector<BoneWithParticles> _bones;
    bool _isWarned = false;
};

} // namespace game::animation
