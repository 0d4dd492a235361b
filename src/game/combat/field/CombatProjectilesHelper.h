#pragma once

#include "display/Container.h"
#include "game/animation/IProjectile.h"
#include "proto/combat.pb.h"

#include <google/protobuf/repeated_ptr_field.h>

#include <string>
#include <vector>

namespace game::combat {

class CellView;

/// Lets what stones and effects change fly to the part of the display that shows it. Those parts register themselves
/// under their side and user skill, as long as they are shown.
class CombatProjectilesHelper {
public:
    using PlayersChanges = google::protobuf::RepeatedPtrField<proto::combat::PlayerChanges>;

    CombatProjectilesHelper() = delete;

    /// Seconds between two stones that burst together.
    static constexpr double POP_DELAY = 0.05;

    /// "l16" is the left player's health.
    static std::string getSystemName(bool alignLeft, int skillId);
    static void registerCollector(bool alignLeft, int skillId, animation::IProjectileCollector* collector);
    static void unregisterCollector(bool alignLeft, int skillId);

    /// The stones burst in a random order; from each flies whatever they change together.
    static void processPop(std::vector<std::shared_ptr<CellView>> cells, const PlayersChanges& playersChanges,
        const std::shared_ptr<display::Container>& destroyEffectLayer);
    /// From a point of the stage: a rune, or the sign of an effect that lasts.
    static void processLongEffect(display::Point emittingGlobalPosition, const PlayersChanges& playersChanges);
    /// Whether anything would fly.
    static bool hasSystemForPlayerChanges(const PlayersChanges& playersChanges);
};

} // namespace game::combat
