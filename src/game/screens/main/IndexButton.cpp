#include "game/screens/main/IndexButton.h"

#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using toolkit::Anchor;
using toolkit::SimpleGroup;

void IndexButton::createChildren() {
    ButtonComponent::createChildren();
    const auto column = add<toolkit::VerticalGroup>();
    column->setGap(-3);
    column->setHAlign(toolkit::HorizontalAlign::CENTER);
    const auto box = column->add<SimpleGroup>();
    box->setSize(150, 150);
    const auto slot = box->add<ui::GameImage>("item.slot_bg");
    slot->center();
    slot->layerIndex = 1;
    const auto icon = box->add<ui::GameImage>(_textureKey);
    icon->center();
    icon->layerIndex = 2;
    _indicator = box->add<ui::ButtonIndicator>();
    _indicator->place(Anchor::TOP_RIGHT, {.right = 5, .top = 5});
    _indicator->layerIndex = 3;
    column->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_GRADIENT, _labelKey)->layerIndex = 4;
}

} // namespace game::screens
