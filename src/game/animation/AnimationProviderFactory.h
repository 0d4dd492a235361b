#pragma once

#include "game/animation/BaseAnimationProvider.h"

namespace game::animation {

/// Tells the kinds of archives apart by what lies in them.
class AnimationProviderFactory {
public:
    AnimationProviderFactory() = delete;

    /// Reads the whole archive, on any thread. Throws when it can't be played.
    static std::shared_ptr<BaseAnimationProvider> create(
        const std::string& animationId, std::string_view archive, display::BlockFormats formats);
};

} // namespace game::animation
