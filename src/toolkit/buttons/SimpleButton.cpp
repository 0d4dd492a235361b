#include "toolkit/buttons/SimpleButton.h"

namespace toolkit {

SimpleButton::SimpleButton(TexturePtr upState, TexturePtr downState)
    : _upState(upState ? std::move(upState) : TexturesManager::getInstance().getEmpty()),
      _downState(std::move(downState)) {}

void SimpleButton::createChildren() {
    ButtonComponent::createChildren();
    picture = add<SmartImage>(_upState);
    picture->setTouchable(false);
    setOriginalSize(_upState->width(), _upState->height());
}

void SimpleButton::handleSizeUpdated() {
    ButtonComponent::handleSizeUpdated();
    picture->setSize(width() / scaleX(), height() / scaleY());
}

void SimpleButton::show(const TexturePtr& texture) {
    if (texture)
        picture->setTexture(texture);
}

void SimpleButton::setEnabled(bool isEnabled) {
    ButtonComponent::setEnabled(isEnabled);
    show(isEnabled || !_disabledState ? _upState : _disabledState);
    setAlpha(isEnabled ? 1 : alphaWhenDisabled);
}

void SimpleButton::setUpState(TexturePtr texture) {
    if (!texture || texture == _upState)
        return;
    _upState = std::move(texture);
    if (!isPressed())
        show(_upState);
    setOriginalSize(_upState->width(), _upState->height());
    if (sizeInited())
        setSize(_upState->width() * scaleX(), _upState->height() * scaleY());
}

void SimpleButton::setDownState(TexturePtr texture) {
    _downState = std::move(texture);
    if (isPressed())
        show(_downState);
}

void SimpleButton::setOverState(TexturePtr texture) {
    _overState = std::move(texture);
    if (isOver())
        show(_overState);
}

void SimpleButton::setDisabledState(TexturePtr texture) {
    if (!texture || texture == _disabledState)
        return;
    _disabledState = std::move(texture);
    alphaWhenDisabled = 1; // The picture tells it already.
    if (!enabled())
        show(_disabledState);
}

void SimpleButton::handleOver() {
    ButtonComponent::handleOver();
    show(_overState);
}

void SimpleButton::handleOut() {
    ButtonComponent::handleOut();
    show(_upState);
}

void SimpleButton::handleDown(display::Point onStage) {
    ButtonComponent::handleDown(onStage);
    show(_downState);
}

void SimpleButton::handleUp() {
    ButtonComponent::handleUp();
    show(_upState);
}

} // namespace toolkit
