#pragma once

#include "toolkit/buttons/ButtonComponent.h"

namespace game::combat {

/// Silences the opponent's emotions, and lets them be seen again.
class CombatEmotionsOpponent : public toolkit::ButtonComponent {
protected:
    CombatEmotionsOpponent() = default;
};

} // namespace game::combat
