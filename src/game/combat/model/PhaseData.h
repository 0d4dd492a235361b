#pragma once

#include "corelib/ServerTime.h"
#include "game/combat/model/CombatAction.h"
#include "proto/combat.pb.h"

#include <deque>

namespace game::combat {

/// A part of a turn that the server has announced, and what is still to be shown of it.
struct PhaseData {
    int phaseId = 0; ///< A value of `proto::combat::CombatPhase`.
    bool isLeftPlayerTurn = false;
    int turnNumber = 0;
    corelib::CountdownData timeData = corelib::CountdownData(); ///< Runs since the announcement.
    std::deque<CombatAction> actions{};

    /// The owner of the turn may move and cast.
    bool isActivePhase() const { return phaseId == proto::combat::CombatPhase::CPH_USER_ACTION; }
    bool isUserActionPhase() const { return isActivePhase() && isLeftPlayerTurn; }
    /// Told again, it brings no new turn.
    bool isSameAs(const PhaseData& other) const {
        return phaseId == other.phaseId && isLeftPlayerTurn == other.isLeftPlayerTurn && turnNumber == other.turnNumber;
    }
    /// An earlier turn, or an earlier part of the same one.
    bool isBefore(const PhaseData& other) const {
        return turnNumber < other.turnNumber ||
               (turnNumber == other.turnNumber && isLeftPlayerTurn == other.isLeftPlayerTurn &&
                   phaseId < other.phaseId);
    }
    std::string toString() const;
};

} // namespace game::combat
