#include "game/combat/tutorial/TutorialHintTapLongEffect.h"

#include "game/combat/field/HintPointerShow.h"

namespace game::combat {

void TutorialHintTapLongEffect::teach() {
    parameters().requireAll();
    say();
    const int effectNum = parameters().number(2);
    const auto view = player(parameters().isLeftPlayer(1))->longEffectsList()->getLongEffectByPosition(effectNum);
    if (!view)
        parameters().fail("Can not find long effect view for effectNum = " + std::to_string(effectNum) + ".");
    swapper().bringObjectToFront(view);
    addPointer<HintPointerShow>()->startAnimationObject(*view, false);
    waitForTap();
}

} // namespace game::combat
