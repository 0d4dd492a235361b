#include "game/combat/tutorial/TutorialHintMessage.h"

namespace game::combat {

void TutorialHintMessage::teach() {
    say();
    swapper().bringObjectToFront(player(parameters().isLeftPlayer(0))->avatarView());
    waitForTap();
}

} // namespace game::combat
