#include "game/managers/MilestonesManager.h"

#include "corelib/GameCookie.h"
#include "game/managers/TriggersManager.h"
#include "platform/device/Services.h"
#include "services/analytics/AppsFlyerProvider.h"

#include <algorithm>

namespace game::managers {

using corelib::GameCookie;

namespace {

constexpr std::string_view SCOPE = "appsflyer";

struct Milestone {
    const char* name;
    std::string_view mark; ///< In the local store, once it is told.
    int triggerId;
    int value;

    bool isTold() const { return GameCookie::getBoolean(mark, SCOPE); }
};

constexpr const char* TUTORIAL = "tutorial_completed";
constexpr Milestone MILESTONES[] = {
    {"level_3", "levelTracked", TriggerConsts::CURRENT_LEVEL, 3},
    {"battle_20", "combatTracked", TriggerConsts::COMBAT_TOTAL_COUNT, 20},
    {TUTORIAL, "tutorialTracked", TriggerConsts::COMBAT_TOTAL_COUNT, 7},
};

} // namespace

MilestonesManager& MilestonesManager::getInstance() {
    static const auto instance = platform::create<MilestonesManager>();
    return *instance;
}

void MilestonesManager::activate() {
    if (!std::ranges::all_of(MILESTONES, &Milestone::isTold))
        TriggersManager::getInstance().addEventListener(
            TriggersManager::TRIGGERS_CHANGED, {this, &MilestonesManager::handleTriggersChanged});
}

void MilestonesManager::handleDeinit() {
    TriggersManager::getInstance().removeEventListener(
        TriggersManager::TRIGGERS_CHANGED, {this, &MilestonesManager::handleTriggersChanged});
}

void MilestonesManager::handleTriggersChanged() {
    for (const auto& milestone : MILESTONES) {
        if (TriggersManager::getInstance().getTriggerValue(milestone.triggerId) < milestone.value || milestone.isTold())
            continue;
        GameCookie::setValue(milestone.mark, true, SCOPE, GameCookie::Flush::NOW);
        if (auto* attribution = services::AppsFlyerProvider::getInterface())
            attribution->sendEvent(milestone.name, "{}");
        auto* social = platform::SocialService::current();
        if (milestone.name == TUTORIAL && social)
            social->sendTutorialCompleted();
    }
    if (std::ranges::all_of(MILESTONES, &Milestone::isTold))
        handleDeinit();
}

} // namespace game::managers
