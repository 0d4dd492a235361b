#pragma once

#include "game/combat/players/ItemSpellView.h"

namespace game::combat {

/// A rune of the player among his spells: it works by itself, and says so.
class RuneView : public ItemSpellView {
protected:
    RuneView() = default;
    void createChildren() override;
};

} // namespace game::combat
