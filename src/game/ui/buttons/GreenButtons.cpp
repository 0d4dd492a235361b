#include "game/ui/buttons/GreenButtons.h"

namespace game::ui {

using toolkit::Anchor;
using toolkit::HScale3Bar;
using toolkit::SimpleGroup;
using toolkit::SizeType;
using toolkit::SmartImage;

GreenButton::GreenButton() : StateButton({"green_button", "green_button.over", "green_button.down"}) {}

void GreenButton::createChildren() {
    StateButton::createChildren();
    const auto box = add<SimpleGroup>();
    box->setSize(100, 100);
    _bg = box->add<SmartImage>(stateTexture());
    _bg->center();
    _iconImage = box->add<GameImage>();
    _iconImage->center();
}

void BarButton::createChildren() {
    StateButton::createChildren();
    const auto box = add<SimpleGroup>();
    box->setWidth(_width);
    _bg = box->add<HScale3Bar>(stateTexture(), -1, 1);
    _bg->setWidthType(SizeType::FILL);
    _bg->place(Anchor::CENTER, {-_rimAcross, -_rimAcross, -_rimDown, -_rimDown});
    _contentGroup = box->add<SimpleGroup>();
    _contentGroup->center();
}

void SmallGreenTextButton::createChildren() {
    SmallGreenButton::createChildren();
    _textField = platform::create<GameTextField>(BitmapTextFormats::MEDIUM_40_DARK_GREEN);
    addContentObject(_textField);
}

void BlueGemButton::createChildren() {
    StateButton::createChildren();
    _bg = add<SmartImage>(stateTexture());
    _bg->place(Anchor::CENTER, {.left = -7, .right = -7, .top = -1, .bottom = -14});
    _contentGroup = add<SimpleGroup>();
    _contentGroup->center();
    _textField = _contentGroup->add<GameTextField>(
        TextFormat{BitmapTextFormats::GOTHAM_MEDIUM_GRADIENT, 40, 0xFFFFFF, "center"});
    _textField->center();
}

void BlueGemButton::setEnabled(bool isEnabled) {
    StateButton::setEnabled(isEnabled);
    setAlpha(isEnabled ? 1 : 0.4);
}

void CloseButton::createChildren() {
    StateButton::createChildren();
    _bg = add<SmartImage>(stateTexture());
}

} // namespace game::ui
