#pragma once

#include "game/animation/IProjectile.h"
#include "proto/combat.pb.h"

#include <google/protobuf/repeated_ptr_field.h>

#include <string>

namespace game::combat {

/// Lets what cells and effects change fly to the part of the display that shows it. Those parts register themselves
/// under their side and user skill.
class CombatProjectilesHelper {
public:
    using PlayersChanges = google::protobuf::RepeatedPtrField<proto::combat::PlayerChanges>;

    CombatProjectilesHelper() = delete;

    /// "l16" is the left player's health.
    static std::string getSystemName(bool alignLeft, int skillId);
    static void registerCollector(bool alignLeft, int skillId, animation::IProjectileCollector* collector);
    static void unregisterCollector(bool alignLeft, int skillId);

    /// From a point of the stage: a rune, or the sign of an effect that lasts.
    static void processLongEffect(display::Point emittingGlobalPosition, const PlayersChanges& playersChanges);
    /// Whether anything would fly.
    static bool hasSystemForPlayerChanges(const PlayersChanges& playersChanges);
};

} // namespace game::combat
