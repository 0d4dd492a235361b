#include "game/combat/model/PveManager.h"

#include "game/combat/model/Combat.h"
#include "game/core/CombatManagerEvent.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ABTestsManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/dictionary/campaign.pb.h"
#include "services/analytics/Analytics.h"

namespace game::combat {

using core::CombatManagerEvent;
using services::Analytics;

PveManager& PveManager::getInstance() {
    static const auto instance = platform::create<PveManager>();
    return *instance;
}

void PveManager::initInstance() {
    GameManager::initInstance();
    managers::UserProperties::addPart({this, &PveManager::getPropertiesForLogging});
}

void PveManager::handleInit() {
    listen(CombatManagerEvent::dispatcher(), CombatManagerEvent::GAME_OVER, {this, &PveManager::handleGameOver});
    listen(Combat::getState(), CombatState::CHANGE, {this, &PveManager::handleCombatState});
    _completedCombats.clear();
    refresh();
}

void PveManager::refresh() {
    ServerRequester::ask<proto::combat::getPveCompletedCombats>(
        whileAlive([this](const proto::combat::getPveCompletedCombats::Response& answer) {
            // The news of one that he has just won may have overtaken the answer.
            _completedCombats.insert(answer.combat_id().begin(), answer.combat_id().end());
            managers::UserProperties::send(getPropertiesForLogging());
            completeInit();
        }));
}

void PveManager::handleDeinit() {
    _awaitedCombat.end();
}

// --- The campaign ---

bool PveManager::isCombatUnlocked(int combatId) const {
    const auto combat = dic().getPveCombat(combatId);
    return combat && (!combat->has_prev_combat_id() || isCombatCompleted(combat->prev_combat_id()));
}

bool PveManager::combatHasDialogue(int combatId) {
    return !dic().getPveDialogue(combatId).empty();
}

int PveManager::getTutorialSegmentId() {
    const bool isFirstHalf = managers::ABTestsManager::getInstance().isInRange(1, 50);
    return dic().getParameterInt(isFirstHalf ? "combat.pve.segment_tutorial_1" : "combat.pve.segment_tutorial_2");
}

void PveManager::startPveCombat(int combatId) {
    Combat::beginRequest();
    _awaitedCombat.begin();
    proto::combat::putPveRequest::Request request;
    request.set_combat_id(unsigned(combatId));
    using Errors = proto::combat::putPveRequest::Errors;
    ServerRequester::ask<proto::combat::putPveRequest>(request,
        {this,
            [this] {
                raise(COMBAT_PROMISED);
                Analytics::event("combat", "pve requested");
            }},
        whileAlive([this](int errorCode) {
            if (errorCode == Errors::ALREADY_IN_COMBAT)
                raise(COMBAT_PROMISED); // One that he has lost sight of.
            else
                Combat::destroyCurrent();
        }),
        {.expected = {Errors::ALREADY_IN_COMBAT}});
}

void PveManager::handleCombatState() {
    if (Combat::getState().currentStateId() != CombatState::REQUEST)
        _awaitedCombat.end();
}

/// Before the result is shown, which tells of it.
void PveManager::handleGameOver(platform::Event& event) {
    const auto& gameOver = *event.data<proto::combat::GameOverEvent>();
    const auto& model = Combat::getCurrent()->model();
    if (gameOver.combat_type() != proto::combat::gameOverEvent::CombatType::PVE_COMBAT || !model)
        return;
    _lastCompletedCombatId = model->pveCombatId();
    const auto combat = dic().getPveCombat(_lastCompletedCombatId);
    if (!combat || !gameOver.won())
        return;
    if (combat->player_to_index())
        navigation::ScreenManager::getInstance().closeScreenByName(ScreenNames::PVE_MAP);
    _completedCombats.insert(_lastCompletedCombatId);
    managers::UserProperties::send(getPropertiesForLogging());
    raise(COMPLETED_COMBATS_CHANGED, combat->segment_id());
}

// --- Analytics ---

corelib::Properties PveManager::getPropertiesForLogging() const {
    return {{"completed_pve_combats", _completedCombats.size()}};
}

} // namespace game::combat
