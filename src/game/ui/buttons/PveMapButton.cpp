#include "game/ui/buttons/PveMapButton.h"

#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

using toolkit::Anchor;

void PveMapButton::createChildren() {
    StateButton::createChildren();
    const auto box = add<toolkit::SimpleGroup>();
    box->setSize(160, 160);
    _image = box->add<toolkit::SmartImage>(stateTexture());
    _image->setScale(0.75);
    _image->place(Anchor::TOP);

    const auto caption = box->add<toolkit::SimpleGroup>();
    caption->place(Anchor::BOTTOM);
    const auto strip = caption->add<toolkit::HScale3Bar>(textureOf("item.counter_bg"), -1, 1);
    strip->fillWidth().place(Anchor::CENTER, {-20, -20, -20, -20});
    strip->setAlpha(0.5);
    caption->add<GameTextField>(BitmapTextFormats::MEDIUM_30_GRADIENT, "index.pve")->center();
}

} // namespace game::ui
