#pragma once

#include "game/combat/tutorial/TutorialTapHint.h"

namespace game::combat {

/// Points at the sign of an effect that lies on one of the players.
class TutorialHintTapLongEffect : public TutorialTapHint {
protected:
    TutorialHintTapLongEffect(const TutorialHintParameters::Record& record, std::shared_ptr<CombatView> combatView)
        : TutorialTapHint(record, std::move(combatView), "Tap long effect",
              {"textPlayerSide", "effectPlayerSide", "effectNum"}, TextPlace::BELOW) {}
    void teach() override;
};

} // namespace game::combat
