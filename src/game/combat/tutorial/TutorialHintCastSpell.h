#pragma once

#include "game/combat/field/HintPointerTap.h"
#include "game/combat/tutorial/TutorialHint.h"

namespace game::combat {

/// Leads the player through a cast: the spell, then its button or the stone at which it is aimed.
class TutorialHintCastSpell : public TutorialHint {
protected:
    TutorialHintCastSpell(const TutorialHintParameters::Record& record, std::shared_ptr<CombatView> combatView)
        : TutorialHint(record, std::move(combatView), "Cast spell", {"textPlayerSide", "spellNum", "fieldX", "fieldY"},
              TextPlace::MIDDLE) {}
    void destroy() override;
    void teach() override;

private:
    void handleSpellSelected();
    void teachToCast();

    std::shared_ptr<HintPointerTap> _pointer;
};

} // namespace game::combat
