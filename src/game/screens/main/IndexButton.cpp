#include "game/screens/main/IndexButton.h"

#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using toolkit::Anchor;
using ui::GameImage;

void IndexButton::createChildren() {
    PlainButton::createChildren();
    const auto column = add<toolkit::VerticalGroup>(-3, toolkit::HorizontalAlign::CENTER);

    const auto box = column->add<toolkit::SimpleGroup>();
    box->setSize(150, 150);
    box->add<GameImage>("item.slot_bg")->center().onLayer(1);
    box->add<GameImage>(_textureKey)->center().onLayer(2);
    _indicator = box->add<ui::ButtonIndicator>();
    _indicator->place(Anchor::TOP_RIGHT, {.right = 5, .top = 5}).onLayer(3);

    column->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_GRADIENT, _labelKey)->onLayer(4);
}

void IndexButton::handleOver() {
    PlainButton::handleOver();
    playSound(_soundKey);
}

} // namespace game::screens
