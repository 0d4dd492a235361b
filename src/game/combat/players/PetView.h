#pragma once

#include "game/combat/players/BaseSpellView.h"

namespace game::combat {

/// A pet at its master's feet. Tapped, it is cast like a spell.
class PetView : public BaseSpellView {
protected:
    PetView() = default;
};

} // namespace game::combat
