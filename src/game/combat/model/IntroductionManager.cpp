#include "game/combat/model/IntroductionManager.h"

#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/PveManager.h"
#include "game/core/CombatManagerEvent.h"
#include "game/core/Core.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "services/analytics/Analytics.h"

namespace game::combat {

using core::CombatManagerEvent;
using core::Core;
using navigation::IPlayerWindows;
using navigation::ScreenManager;
using services::Analytics;

void IntroductionManager::initInstance() {
    Core::userState().setInIntro(true);
    IPlayerWindows::getInstance().showIntroduction({this, &IntroductionManager::startCombat});
    Analytics::event("intro", "start");
    ScreenManager::getInstance().openScreenByName(
        ScreenNames::PVE_MAP, std::make_shared<PveMapScreenParams>(PveManager::getTutorialSegmentId()));
    CombatManagerEvent::dispatcher().addEventListener(
        CombatManagerEvent::RETURN_FROM_COMBAT, {this, &IntroductionManager::dispose});
}

void IntroductionManager::destroy() {
    Core::userState().setInIntro(false);
}

void IntroductionManager::startCombat() {
    Analytics::event("intro", "story begin");
    const auto dialogue = std::make_shared<PveDialogueScreenParams>(FIRST_COMBAT_ID, false);
    if (!PveManager::combatHasDialogue(FIRST_COMBAT_ID) ||
        !ScreenManager::getInstance().openScreenByName(ScreenNames::PVE_DIALOGUE, dialogue))
        PveManager::getInstance().startPveCombat(FIRST_COMBAT_ID);
}

} // namespace game::combat
