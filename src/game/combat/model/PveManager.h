#pragma once

#include "corelib/Properties.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/core/Waiting.h"
#include "proto/combat.pb.h"

#include <set>

namespace game::combat {

/// How far the player is in the campaign, and the way into its combats.
class PveManager : public GameManager {
public:
    /// The server begins one in a moment.
    static constexpr std::string_view COMBAT_PROMISED = "combatPromised";
    /// A combat was won; with the id of its segment.
    static constexpr std::string_view COMPLETED_COMBATS_CHANGED = "completedCombatsChanged";

    static PveManager& getInstance();

    /// Won or lost; 0 before the first.
    int lastCompletedCombatId() const { return _lastCompletedCombatId; }
    bool isCombatCompleted(int combatId) const { return _completedCombats.contains(combatId); }
    bool isCombatUnlocked(int combatId) const;
    bool isAnyCombatCompleted() const { return !_completedCombats.empty(); }
    static bool combatHasDialogue(int combatId);
    /// Where this player learns the game.
    static int getTutorialSegmentId();

    /// The player sees that it is on its way, until it begins. When nothing comes of it, the combat's state is OUT.
    void startPveCombat(int combatId);

    void refresh() override;

    corelib::Properties getPropertiesForLogging() const;

protected:
    PveManager() = default;
    void initInstance() override;
    void handleInit() override;
    void handleDeinit() override;

private:
    void handleCombatState();
    void handleGameOver(platform::Event& event);

    std::set<int> _completedCombats;
    int _lastCompletedCombatId = 0;
    core::Waiting _awaitedCombat;
};

} // namespace game::combat
