#include "game/combat/model/PhaseData.h"

namespace game::combat {

std::string PhaseData::toString() const {
    return "[CombatPhaseData] phaseId: " + std::to_string(phaseId) +
           ", isLeftPlayerTurn: " + (isLeftPlayerTurn ? "true" : "false");
}

} // namespace game::combat
