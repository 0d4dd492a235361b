#include "game/ui/buttons/StateButton.h"

#include "game/ui/GameImage.h"

namespace game::ui {

StateButton::StateButton(const Keys& keys)
    : _up(textureOf(keys.up)), _over(textureOf(keys.over)), _down(textureOf(keys.down)),
      _disabled(keys.disabled.empty() ? nullptr : textureOf(keys.disabled)) {}

const toolkit::TexturePtr& StateButton::stateTexture() const {
    return !enabled() && _disabled ? _disabled : isPressed() ? _down : isOver() ? _over : _up;
}

void StateButton::setEnabled(bool isEnabled) {
    ButtonComponent::setEnabled(isEnabled);
    handleStateChanged();
}

void StateButton::handleOver() {
    ButtonComponent::handleOver();
    handleStateChanged();
}

void StateButton::handleOut() {
    ButtonComponent::handleOut();
    handleStateChanged();
}

void StateButton::handleDown(display::Point onStage) {
    ButtonComponent::handleDown(onStage);
    handleStateChanged();
}

void StateButton::handleUp() {
    ButtonComponent::handleUp();
    handleStateChanged();
}

} // namespace game::ui
