#pragma once

#include "game/combat/tutorial/TutorialTapHint.h"

namespace game::combat {

/// Points at a skill of one of the players: his health, his mana, his attack.
class TutorialHintShowSkill : public TutorialTapHint {
protected:
    TutorialHintShowSkill(const TutorialHintParameters::Record& record, std::shared_ptr<CombatView> combatView)
        : TutorialTapHint(record, std::move(combatView), "Show skills",
              {"textPlayerSide", "skillPlayerSide", "skillId"}, TextPlace::MIDDLE) {}
    void teach() override;
};

} // namespace game::combat
