#include "game/screens/settings/SettingsPage.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using toolkit::Anchor;

void SettingsPage::createChildren() {
    SimpleGroup::createChildren();
    const auto plate = add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"));
    plate->fill();
    plate->place(Anchor::CENTER, {-10, -10, -10, -10});
    column = add<toolkit::VerticalGroup>(30, toolkit::HorizontalAlign::CENTER);
    column->place(Anchor::CENTER, {110, 110, 115, 75});
    const auto emblem = add<ui::GameImage>(_emblemKey);
    emblem->place(Anchor::TOP, {.top = -emblem->height() / 2});
    column->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_40_WHITE, _titleKey);
}

} // namespace game::screens
