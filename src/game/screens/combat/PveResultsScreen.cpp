#include "game/screens/combat/PveResultsScreen.h"

#include "game/audio/MusicManager.h"
#include "game/combat/model/PveManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/screens/combat/PveMessageWindow.h"
#include "game/screens/combat/TutorialCompletedWindow.h"
#include "proto/dictionary/campaign.pb.h"

namespace game::screens {

using combat::PveManager;
using navigation::ScreenManager;

void PveResultsScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseResultsScreen::applyParams(params);
    if (const auto* results = dynamic_cast<const combat::PveResultsScreenParams*>(params.get()))
        _pveCombatId = results->pveCombatId;
    setBottomText(gameOver().won() ? "combat_results.touch_to_continue" : "combat_results.touch_to_retry");
}

void PveResultsScreen::goOn() {
    const auto combat = dic().getPveCombat(_pveCombatId);
    if (!gameOver().won() || !combat || combat->combat_ending_message().empty()) {
        showNext();
        return;
    }
    const auto message = platform::create<PveMessageWindow>(combat->combat_ending_message());
    message->closeHandler = {this, &PveResultsScreen::showNext};
    message->open();
}

void PveResultsScreen::showNext() {
    const auto combat = dic().getPveCombat(_pveCombatId);
    const int next = !gameOver().won() ? _pveCombatId : combat ? combat->next_combat_id() : 0;
    if (next) {
        startCombat(next);
        return;
    }
    if (gameOver().won() && _pveCombatId == dic().getParameterInt("combat.pve.last_tutorial_combat"))
        platform::create<TutorialCompletedWindow>()->open();
    close();
}

void PveResultsScreen::startCombat(int combatId) {
    if (PveManager::combatHasDialogue(combatId)) {
        const auto dialogue = std::make_shared<combat::PveDialogueScreenParams>(combatId);
        dialogue->openCallback = {this, &PveResultsScreen::close};
        if (ScreenManager::getInstance().openScreenByName(ScreenNames::PVE_DIALOGUE, dialogue))
            return;
    }
    audio::MusicManager::getInstance().playPlaylist("pve"); // Else the duel's own, still chosen, stays cut off.
    PveManager::getInstance().startPveCombat(combatId);
}

} // namespace game::screens
