#pragma once

#include "game/animation/AnimationLoader.h"

#include <map>

namespace game::animation {

/// Brings the animations that the dictionary names. Each archive is loaded once and kept as long as somebody holds or
/// awaits one of its animations, or as it is preloaded.
class AnimationManager : public platform::Object {
public:
    static AnimationManager& getInstance();

    /// Answers once, on a later frame, with an animation of the caller's own, or null when it can't be had. If the
    /// caller is gone by then, there is nothing to give back. Returns the animation's id, by which one who has changed
    /// his mind knows it; empty for a bad link.
    std::string getAnimation(const std::string& dicLink, const AnimationCallback& callback);

    /// Loads the archive and keeps it until `unload`.
    void preload(const std::string& dicLink, bool isUrgent = false);
    void unload(const std::string& dicLink);

    /// Tells the log of all archives.
    void logStats();

protected:
    AnimationManager() = default;
    void initInstance() override;

private:
    std::shared_ptr<AnimationLoader> findLoader(const std::string& dicLink);

    std::map<std::string, std::weak_ptr<AnimationLoader>> _loaders; ///< By the animations' id.
    std::map<std::string, std::shared_ptr<AnimationLoader>> _preloaded;
};

} // namespace game::animation
