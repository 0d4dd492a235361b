/*
 * Unpacks an archive and picks its provider by the marker file inside. The provider reads its
 * content while it is constructed, so errors in there leave through `create` too.
 */
#include "game/animation/AnimationProviderFactory.h"

#include "game/animation/ParticleAnimationProvider.h"
#include "game/animation/SkeletalAnimationProvider.h"
#include "platform/Error.h"

namespace game::animation {

namespace {

// 2048 x 2048 pixels of 4 bytes are 16 MiB, and four of those are 64 MiB.
constexpr size_t MOST_BYTES = 64 << 20; // Unpacked: four pictures of the largest kind.

} // namespace

std::shared_ptr<BaseAnimationProvider> AnimationProviderFactory::create(
    const std::string& animationId, std::string_view archive, display::BlockFormats formats) {
    const auto content = platform::ZipArchive::read(archive, MOST_BYTES);
    if (!content)
        throw platform::Error("The archive is damaged: " + animationId);
    // Asked first: an archive with both files becomes a skeletal animation.
    if (content->find("skeleton.json"))
        return std::make_shared<SkeletalAnimationProvider>(animationId, *content, formats);
    if (content->find("particle.pex"))
        return std::make_shared<ParticleAnimationProvider>(animationId, *content, formats);
    throw platform::Error("Unknown animation type: " + animationId);
}

} // namespace game::animation
