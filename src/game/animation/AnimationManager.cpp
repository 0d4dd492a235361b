#include "game/animation/AnimationManager.h"

#include "corelib/Logger.h"
#include "display/FrameClock.h"
#include "game/assets/AssetLink.h"

namespace game::animation {

using corelib::Logger;

AnimationManager& AnimationManager::getInstance() {
    static const auto instance = platform::create<AnimationManager>();
    return *instance;
}

std::string AnimationManager::getAnimation(const std::string& dicLink, AnimationCallback callback) {
    const auto link = assets::AssetLink::parse(dicLink);
    if (!link)
        Logger::logError(this, "getAnimation() - dicLink: " + dicLink);
    display::FrameClock::application().delayCall([callback = std::move(callback)] { callback(nullptr); });
    return link ? link->path : "";
}

void AnimationManager::preload(const std::string& dicLink, bool) {
    Logger::logInfo(this, "preload " + dicLink);
}

void AnimationManager::unload(const std::string&) {}

} // namespace game::animation
