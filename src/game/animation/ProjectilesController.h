#pragma once

#include "game/animation/IProjectile.h"

#include <memory>
#include <string>

namespace game::animation {

/// Lets projectiles fly to the collector that is registered under a name: "l16" is the left player's health. Whoever
/// makes one says only which.
class ProjectilesController {
public:
    ProjectilesController() = delete;

    /// Registers "debug projectile stats" on the console.
    static void init();

    /// Takes the place of an earlier one; projectiles under way go on to it. The collector is not held: it unregisters
    /// before it is gone.
    static void registerCollector(const std::string& systemName, IProjectileCollector* collector);
    /// Projectiles on their way there are disposed at their next step.
    static void unregisterCollector(const std::string& systemName);
    /// Whether anybody ever collected under this name.
    static bool hasSystem(const std::string& systemName);

    /// Runs the whole life of the projectile. Without a collector nothing happens to it.
    static void manageCreatedProjectile(const std::string& systemName, const std::shared_ptr<IProjectile>& projectile);
    /// Drops all that fly. At the end of a session their time stands still.
    static void clear();
};

} // namespace game::animation
