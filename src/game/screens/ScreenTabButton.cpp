#include "game/screens/ScreenTabButton.h"

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

using toolkit::Anchor;
using ui::textureOf;

void ScreenTabButton::createChildren() {
    ButtonComponent::createChildren();
    _bgTexture = textureOf("shop.button_bg");
    _activeBgTexture = textureOf("shop.button_active_bg");
    const auto box = add<toolkit::SimpleGroup>();
    box->setWidth(250);
    _bgScaleBar = box->add<toolkit::HScale3Bar>(_bgTexture, -1, 1);
    _bgScaleBar->setWidthType(toolkit::SizeType::FILL);
    _bgScaleBar->place(Anchor::CENTER, {-5, -5, -5, -5});
    _bgScaleBar->layerIndex = 1;
    _textField = box->add<ui::AutoFitTextField>(230, ui::BitmapTextFormats::MEDIUM_36_GRADIENT);
    _textField->center();
    _textField->layerIndex = 2;
    _lockedImage = box->add<ui::GameImage>("lock.blue.s");
    _lockedImage->place(Anchor::TOP_RIGHT, {.right = -10, .top = -40});
    _lockedImage->layerIndex = 3;
    _indicatorImage = box->add<ui::GameImage>("indicator");
    _indicatorImage->place(Anchor::TOP_RIGHT, {.right = 6, .top = -5});
    _indicatorImage->layerIndex = 4;
    _marks = platform::create<ui::ContentMarks>();
    _marks->setHandler({this, &ScreenTabButton::updateMarks});
    updateMarks();
}

void ScreenTabButton::setActive(bool isActive) {
    _bgScaleBar->setTexture(isActive ? _activeBgTexture : _bgTexture);
}

void ScreenTabButton::updateMarks() {
    _lockedImage->setVisible(_marks->isLocked());
    _indicatorImage->setVisible(_marks->haveChanges());
}

} // namespace game::screens
