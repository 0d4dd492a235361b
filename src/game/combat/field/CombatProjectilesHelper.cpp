#include "game/combat/field/CombatProjectilesHelper.h"

#include "display/FrameClock.h"
#include "game/animation/ProjectilesController.h"
#include "game/combat/field/CellDestroyEffect.h"
#include "game/combat/field/CellView.h"
#include "game/combat/field/Projectile.h"
#include "game/managers/UserManager.h"
#include "platform/Random.h"

#include <set>

namespace game::combat {

using animation::ProjectilesController;

namespace {

/// What effects send out looks like this kind of stones.
constexpr int CELL_ID_OF_EFFECTS = 6;

/// Whose collectors are on the screen: side and user skill.
std::set<std::pair<bool, int>>& shownSkills() {
    static std::set<std::pair<bool, int>> skills;
    return skills;
}

template <class Handler>
void forEachShownChange(const CombatProjectilesHelper::PlayersChanges& playersChanges, Handler handler) {
    for (const auto& changes : playersChanges) {
        const bool isLeft = changes.user_id() == managers::UserManager::getInstance().userId();
        for (int i = 0; i < changes.delta_skills_size(); ++i)
            if (changes.delta_skills(i) != 0 && shownSkills().contains({isLeft, i + 1}))
                handler(isLeft, i + 1);
    }
}

void sendProjectiles(display::Point from, int cellId, const CombatProjectilesHelper::PlayersChanges& playersChanges) {
    forEachShownChange(playersChanges, [&](bool isLeft, int skillId) {
        ProjectilesController::manageCreatedProjectile(CombatProjectilesHelper::getSystemName(isLeft, skillId),
            platform::create<Projectile>(from, "cell_" + std::to_string(cellId)));
    });
}

void destroyCell(CellView& cell, const CombatProjectilesHelper::PlayersChanges& playersChanges,
    display::Container& destroyEffectLayer) {
    const auto effect = destroyEffectLayer.add<CellDestroyEffect>(cell.cellId());
    effect->setPosition(cell.x(), cell.y());
    cell.removeFromParent(true);
    sendProjectiles(effect->emittingGlobalPosition(), cell.cellId(), playersChanges);
}

} // namespace

std::string CombatProjectilesHelper::getSystemName(bool alignLeft, int skillId) {
    return (alignLeft ? "l" : "r") + std::to_string(skillId);
}

void CombatProjectilesHelper::registerCollector(
    bool alignLeft, int skillId, animation::IProjectileCollector* collector) {
    shownSkills().insert({alignLeft, skillId});
    ProjectilesController::registerCollector(getSystemName(alignLeft, skillId), collector);
}

void CombatProjectilesHelper::unregisterCollector(bool alignLeft, int skillId) {
    shownSkills().erase({alignLeft, skillId});
    ProjectilesController::unregisterCollector(getSystemName(alignLeft, skillId));
}

void CombatProjectilesHelper::processPop(std::vector<std::shared_ptr<CellView>> cells,
    const PlayersChanges& playersChanges, const std::shared_ptr<display::Container>& destroyEffectLayer) {
    platform::Random::shuffle(cells);
    const auto changes = std::make_shared<const PlayersChanges>(playersChanges);
    double delay = 0;
    for (const auto& cell : cells) {
        display::FrameClock::game().delayCall(
            {destroyEffectLayer.get(),
                [cell, changes, layer = destroyEffectLayer.get()] { destroyCell(*cell, *changes, *layer); }},
            delay);
        delay += POP_DELAY;
    }
}

void CombatProjectilesHelper::processLongEffect(
    display::Point emittingGlobalPosition, const PlayersChanges& playersChanges) {
    sendProjectiles(emittingGlobalPosition, CELL_ID_OF_EFFECTS, playersChanges);
}

bool CombatProjectilesHelper::hasSystemForPlayerChanges(const PlayersChanges& playersChanges) {
    bool hasAny = false;
    forEachShownChange(playersChanges, [&](bool, int) { hasAny = true; });
    return hasAny;
}

} // namespace game::combat
