#pragma once

#include "game/animation/IAnimation.h"

namespace game::animation {

/// Brings the animations that the dictionary names. Each archive is loaded once and kept as long as somebody holds or
/// awaits one of its animations, or as it is preloaded.
class AnimationManager : public platform::Object {
public:
    /// Null when it can't be had: the archive is missing or damaged.
    using AnimationCallback = platform::Callback<void(const AnimationPtr& animation)>;

    static AnimationManager& getInstance();

    /// Answers once, on a later frame, with an animation of the caller's own. If he is gone by then, it is given back
    /// by itself. Returns the animation's id, by which a caller who has changed his mind knows it; empty for a bad
    /// link.
    std::string getAnimation(const std::string& dicLink, AnimationCallback callback);

    /// Loads the archive and keeps it until `unload`.
    void preload(const std::string& dicLink, bool isUrgent = false);
    void unload(const std::string& dicLink);

protected:
    AnimationManager() = default;
};

} // namespace game::animation
