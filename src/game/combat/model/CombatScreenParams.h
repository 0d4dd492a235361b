#pragma once

#include "game/navigation/IScreen.h"
#include "proto/combat.pb.h"

namespace game::combat {

/// For the search for an opponent.
struct PvpMatcherScreenParams : navigation::BaseScreenParams {
    bool test = false; ///< Shows by itself, again and again, how an opponent is found. Nobody is asked for one.
};

/// For the result of a duel between players.
struct CombatResultsScreenParams : navigation::BaseScreenParams {
    explicit CombatResultsScreenParams(proto::combat::GameOverEvent gameOver) : gameOverData(std::move(gameOver)) {}

    proto::combat::GameOverEvent gameOverData;
};

/// For the result of a combat of the campaign.
struct PveResultsScreenParams : CombatResultsScreenParams {
    PveResultsScreenParams(proto::combat::GameOverEvent gameOver, int combatId)
        : CombatResultsScreenParams(std::move(gameOver)), pveCombatId(combatId) {}

    int pveCombatId;
};

/// A part of the campaign's map.
struct PveMapScreenParams : navigation::BaseScreenParams {
    explicit PveMapScreenParams(int segment) : segmentId(segment) {}

    int segmentId;
};

/// What is said before a combat of the campaign. The combat follows.
struct PveDialogueScreenParams : navigation::BaseScreenParams {
    explicit PveDialogueScreenParams(int combatId, bool canGoBack = true)
        : pveCombatId(combatId), showBackButton(canGoBack) {}

    int pveCombatId;
    bool showBackButton;
};

} // namespace game::combat
