#include "game/combat/animation/PetAnimation.h"

namespace game::combat {

void PetAnimation::play() {
    animation()->start();
    playLoop();
}

void PetAnimation::playLoop() {
    animation()->playState(_isActive ? "active" : "inactive");
}

void PetAnimation::setActive(bool isActive) {
    if (std::exchange(_isActive, isActive) != isActive && animation())
        animation()->playState(isActive ? "inactive-active" : "active-inactive", {this, &PetAnimation::playLoop});
}

} // namespace game::combat
