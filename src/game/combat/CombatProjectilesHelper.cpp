#include "game/combat/CombatProjectilesHelper.h"

#include "game/animation/ProjectilesController.h"

namespace game::combat {

using animation::ProjectilesController;

std::string CombatProjectilesHelper::getSystemName(bool alignLeft, int skillId) {
    return (alignLeft ? "l" : "r") + std::to_string(skillId);
}

void CombatProjectilesHelper::registerCollector(bool alignLeft, int skillId,
                                                animation::IProjectileCollector* collector) {
    ProjectilesController::registerCollector(getSystemName(alignLeft, skillId), collector);
}

void CombatProjectilesHelper::unregisterCollector(bool alignLeft, int skillId) {
    ProjectilesController::unregisterCollector(getSystemName(alignLeft, skillId));
}

void CombatProjectilesHelper::processLongEffect(display::Point, const PlayersChanges&) {}

bool CombatProjectilesHelper::hasSystemForPlayerChanges(const PlayersChanges&) {
    return false;
}

} // namespace game::combat
