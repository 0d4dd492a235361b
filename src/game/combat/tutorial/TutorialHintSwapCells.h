#pragma once

#include "game/combat/tutorial/TutorialHint.h"

namespace game::combat {

/// Lets the player swap these two stones, and nothing else.
class TutorialHintSwapCells : public TutorialHint {
protected:
    TutorialHintSwapCells(const TutorialHintParameters::Record& record, std::shared_ptr<CombatView> combatView)
        : TutorialHint(record, std::move(combatView), "Swap cells", {"textPlayerSide", "x1", "y1", "x2", "y2"},
              TextPlace::BELOW) {}
    void destroy() override;
    void teach() override;
};

} // namespace game::combat
