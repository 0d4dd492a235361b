/*
 * Finds the loader for a dictionary link and passes requests on to it. _loaders refers to loaders
 * weakly: links with the same path share one as long as somebody holds it, and a new one is made
 * afterwards. _preloaded records those asked for ahead, until unload(). The console command "am
 * stats" lists the loaders still alive.
 */
#include "game/animation/AnimationManager.h"

#include "corelib/Logger.h"
#include "corelib/console/Console.h"
#include "corelib/console/DebugCommand.h"
#include "display/FrameClock.h"
#include "game/assets/AssetLink.h"
#include "particles/QuarnParticleSystem.h"

namespace game::animation {

using assets::AssetLink;
using corelib::Console;
using corelib::Logger;

AnimationManager& AnimationManager::getInstance() {
    static const auto instance = platform::create<AnimationManager>();
    return *instance;
}

void AnimationManager::initInstance() {
    Console::registerCommand("am", whileAlive([this](const Console::Arguments& words) {
        // Takes exactly one word, "stats"; anything else logs nothing and returns false.
        const bool isKnown = words.size() == 1 && words[0] == "stats";
        if (isKnown)
            logStats();
        return isKnown;
    }));
    Console::setTagColorBySource(this, 0xFF9900);
    corelib::DebugCommand::registerBooleanCallback("particles", {this, &particles::QuarnParticleSystem::setAllShown});
}

std::shared_ptr<AnimationLoader> AnimationManager::findLoader(const std::string& dicLink) {
    const auto link = AssetLink::parse(dicLink);
    if (!link)
        return nullptr;
    // Swept before the entry is taken: afterwards it would remove the new, still empty entry that
    // known refers to.
    std::erase_if(_loaders, [](const auto& known) { return known.second.expired(); });
    auto& known = _loaders[link->path];
    auto loader = known.lock();
    if (!loader)
        known = loader = platform::create<AnimationLoader>(link->path, link->url());
    return loader;
}

std::string AnimationManager::getAnimation(const std::string& dicLink, const AnimationCallback& callback) {
    if (const auto loader = findLoader(dicLink)) {
        loader->createNext(callback);
        return loader->animationId();
    }
    if (!dicLink.empty()) // Content that names none does without.
        Logger::logError(this, "getAnimation() - dicLink: " + dicLink);
    // Answers on a later call of the clock, as a loader does, so callers don't hear back from
    // inside their own request.
    display::FrameClock::application().delayCall([callback] { callback(nullptr); });
    return "";
}

void AnimationManager::preload(const std::string& dicLink, bool isUrgent) {
    Logger::logInfo(this, "preload " + dicLink);
    if (const auto loader = findLoader(dicLink)) {
        loader->load(isUrgent ? services::Urgency::FIRST : services::Urgency::PRELOAD);
        // The id is the link's path, by which unload() erases the entry.
        _preloaded[loader->animationId()] = loader;
    }
}

void AnimationManager::unload(const std::string& dicLink) {
    // Takes away the entry only; animations in use still hold their loader.
    if (const auto link = AssetLink::parse(dicLink))
        _preloaded.erase(link->path);
}

void AnimationManager::logStats() {
    const std::string rule(78, '-');
    std::string lines;
    int count = 0;
    // Loaders that expired since the last sweep are left out of both the list and the count.
    for (const auto& [id, known] : _loaders)
        if (const auto loader = known.lock()) {
            ++count;
            lines += " - " + loader->toString(_preloaded.contains(id)) + "\n";
        }
    Logger::logInfo(this, "total: " + std::to_string(count) + "\n" + rule + "\n" + lines + rule);
}

} // namespace game::animation
