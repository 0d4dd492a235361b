#pragma once

#include "game/core/GameManager.h"

namespace game::combat {

/// Lets developers end a duel from the console, if the server allows it: "combat win", "godmode on".
class CheaterManager : public GameManager {
public:
    static CheaterManager& getInstance();

    /// A value of `proto::combat::adminCombatAction::request::ActionType`.
    void requestAdminCombatAction(int action);

protected:
    CheaterManager() = default;
    void handleInit() override;
};

} // namespace game::combat
