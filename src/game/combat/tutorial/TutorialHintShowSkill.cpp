#include "game/combat/tutorial/TutorialHintShowSkill.h"

#include "game/combat/field/HintPointerShow.h"
#include "game/combat/model/CombatSkills.h"

namespace game::combat {

void TutorialHintShowSkill::teach() {
    parameters().requireAll();
    say();
    const int skillId = parameters().number(2);
    const auto view = player(parameters().isLeftPlayer(1))->getViewByUserSkill(skillId);
    if (!view)
        parameters().fail("Can not find view for skillId = " + std::to_string(skillId) + ".");
    swapper().bringObjectToFront(view);
    // These stand at the lower edge of the screen.
    const bool isFromAbove =
        skillId == CombatSkills::ATTACK || skillId == CombatSkills::HEALING || skillId == CombatSkills::WILL;
    addPointer<HintPointerShow>()->startAnimationObject(*view, isFromAbove);
    waitForTap();
}

} // namespace game::combat
