/*
 * Leads projectiles through their life: `init`, emitting, moving, collecting and the end, where
 * they are disposed. Each step starts the next through a callback that first looks the projectile
 * up among those under way, so one that is gone simply drops out. Systems live in one map by name
 * and stay there once made; collectors come and go, and a projectile whose collector has gone ends
 * at its next step.
 */
#include "game/animation/ProjectilesController.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "display/Display.h"
#include "display/FrameClock.h"
#include "display/Tween.h"
#include "game/audio/SoundsManager.h"
#include "platform/Random.h"

#include <map>
#include <vector>

namespace game::animation {

using display::TransitionFunctions;
using ProjectilePtr = std::shared_ptr<IProjectile>;

namespace {

/// Leads all projectiles to the one collector of its name, whoever that is at each step.
class ProjectileSystem : public platform::Object {
public:
    // The collector is not owned. It must be unregistered before it is destroyed, as later steps
    // call it through this pointer.
    void setCollector(IProjectileCollector* collector) { _collector = collector; }
    bool hasCollector() const { return _collector != nullptr; }

    void startProjectileLife(const ProjectilePtr& projectile) {
        // Without a collector the projectile is neither kept nor initialised.
        if (!_collector)
            return;
        // Projectiles that disposed themselves never come to `end`, so they are swept out here.
        std::erase_if(_underWay, [](const auto& known) { return known->isDisposed(); });
        // Must precede `init`: if that answers at once, `find` has to know the projectile already.
        _underWay.push_back(projectile);
        projectile->init(_collector->collectingGlobalPosition(), then(*projectile, &ProjectileSystem::emit));
    }

    void clear() {
        // The list is emptied before anything is disposed, so a callback that comes meanwhile
        // finds nothing to go on with.
        for (const auto& projectile : std::exchange(_underWay, {}))
            projectile->dispose();
    }

protected:
    ProjectileSystem() = default;

private:
    /// The next step of this projectile, if anybody still collects.
    platform::Callback<void()> then(IProjectile& projectile, void (ProjectileSystem::*step)(IProjectile&)) {
        return whileAlive([this, &projectile, step] {
            // Until here the reference serves as an address to compare, since its object may be
            // gone. The pointer found then holds the projectile during the step, even when `end`
            // takes it off the list.
            const auto alive = find(projectile);
            if (!alive)
                return;
            if (_collector)
                (this->*step)(*alive);
            else
                end(*alive);
        });
    }

    void emit(IProjectile& projectile) {
        // Above everything else, screens and windows too.
        if (auto* display = display::Display::current())
            display->stage().addChild(projectile.view());
        projectile.playEmitting(then(projectile, &ProjectileSystem::move));
    }

    void move(IProjectile& projectile) {
        // Asked anew, because the collector may have moved, or another may have taken its place,
        // since `init`. `then` has just checked that there is one.
        const auto target = _collector->collectingGlobalPosition();
        const auto view = projectile.view();
        const double seconds = projectile.timeForMovingSeconds();
        // Fast aside and slow downward at first: it flies in a bow.
        using display::DisplayObject;
        auto& clock = display::FrameClock::game();
        // Halfway through the time, x has covered 75% of its way and y 25%.
        clock.tween(view, seconds, TransitionFunctions::quadOut)
            .animate(&DisplayObject::x, &DisplayObject::setX, target.x);
        clock.tween(view, seconds, TransitionFunctions::quadIn)
            .animate(&DisplayObject::y, &DisplayObject::setY, target.y);
        playOneOf("projectile_fly_");
        projectile.playMoving(then(projectile, &ProjectileSystem::collect));
    }

    void collect(IProjectile& projectile) {
        _collector->collect(projectile);
        playOneOf("projectile_hit_");
        // Not through `then`: the projectile has been collected, so it ends the same way with or
        // without a collector.
        projectile.playCollecting(whileAlive([this, &projectile] {
            if (const auto alive = find(projectile))
                end(*alive);
        }));
    }

    // The caller must hold the projectile, as the list may have the last other pointer to it.
    void end(IProjectile& projectile) {
        projectile.dispose();
        std::erase_if(_underWay, [&](const auto& known) { return known.get() == &projectile; });
    }

    ProjectilePtr find(const IProjectile& projectile) const {
        for (const auto& known : _underWay)
            if (known.get() == &projectile && !known->isDisposed())
                return known;
        return nullptr;
    }

    static void playOneOf(const std::string& soundKeys) {
        // Adding 1 makes the keys count from 1, as in "projectile_fly_1".
        audio::SoundsManager::getInstance().playSoundEffect(soundKeys + std::to_string(platform::Random::below(3) + 1));
    }

    IProjectileCollector* _collector = nullptr;
    std::vector<ProjectilePtr> _underWay;
};

std::map<std::string, std::shared_ptr<ProjectileSystem>>& systems() {
    // Made at the first call, so it doesn't depend on the order in which other statics are set up.
    static std::map<std::string, std::shared_ptr<ProjectileSystem>> byName;
    return byName;
}

} // namespace

void ProjectilesController::init() {
    corelib::DebugCommand::registerCallback("projectile", {[](const corelib::Console::Arguments& words) {
        // Takes exactly one word, "stats"; anything else is answered with false.
        if (words.size() != 1 || words[0] != "stats")
            return false;
        const std::string rule(78, '-');
        std::string text = "\n" + rule + "\n";
        for (const auto& [name, system] : systems())
            text += name + ": collector: " + (system->hasCollector() ? "yes" : "no") + "\n";
        corelib::Logger::logInfo(corelib::LogSource::ofClass<ProjectilesController>(), text + rule);
        return true;
    }});
}

void ProjectilesController::registerCollector(const std::string& systemName, IProjectileCollector* collector) {
    // A new name gets an empty entry here, which is filled at once. A known system keeps its
    // projectiles, and they fly on to the new collector.
    auto& system = systems()[systemName];
    if (!system)
        system = platform::create<ProjectileSystem>();
    system->setCollector(collector);
}

void ProjectilesController::unregisterCollector(const std::string& systemName) {
    // The system itself stays, so `hasSystem` remains true and projectiles under way can still be
    // ended.
    if (const auto system = systems().find(systemName); system != systems().end())
        system->second->setCollector(nullptr);
}

bool ProjectilesController::hasSystem(const std::string& systemName) {
    return systems().contains(systemName);
}

void ProjectilesController::manageCreatedProjectile(const std::string& systemName, const ProjectilePtr& projectile) {
    // With an unknown name nothing happens, and the projectile remains the caller's to dispose.
    if (const auto system = systems().find(systemName); system != systems().end())
        system->second->startProjectileLife(projectile);
}

// Disposes the projectiles under way; systems and their collectors stay registered.
void ProjectilesController::clear() {
    for (const auto& [name, system] : systems())
        system->clear();
}

} // namespace game::animation
