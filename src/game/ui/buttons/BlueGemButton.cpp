#include "game/ui/buttons/BlueGemButton.h"

namespace game::ui {

using toolkit::Anchor;
using toolkit::SimpleGroup;
using toolkit::SmartImage;

namespace {

constexpr double TEXT_WIDTH = 270;

} // namespace

void BlueGemButton::createChildren() {
    StateButton::createChildren();
    _bg = add<SmartImage>(stateTexture());
    _bg->place(Anchor::CENTER, {.left = -7, .right = -7, .top = -1, .bottom = -14});
    _contentGroup = add<SimpleGroup>();
    _contentGroup->center();
    _textField = _contentGroup->add<AutoFitTextField>(
        TEXT_WIDTH, TextFormat{BitmapTextFormats::GOTHAM_MEDIUM_GRADIENT, 40, 0xFFFFFF, "center"});
    _textField->center();
}

void BlueGemButton::setEnabled(bool isEnabled) {
    StateButton::setEnabled(isEnabled);
    setAlpha(isEnabled ? 1 : 0.4);
}

} // namespace game::ui
