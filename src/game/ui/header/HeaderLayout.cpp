#include "game/ui/header/HeaderLayout.h"

namespace game::ui {

using toolkit::Anchor;
using toolkit::HorizontalGroup;
using toolkit::VerticalAlign;

void HeaderLayout::createChildren() {
    SimpleGroup::createChildren();
    bgImage = add<GameImage>("header.bg");
    bgImage->fillWidth();

    const auto row = [this](Anchor anchor, double gap) {
        const auto group = add<HorizontalGroup>(gap, VerticalAlign::CENTER);
        group->place(anchor, {.left = 10, .right = 10});
        return group;
    };
    const auto button = [](HorizontalGroup& group, const char* icon) {
        const auto made = group.add<GreenButton>();
        made->setSmall(true);
        made->setIconTextureKey(icon);
        return made;
    };
    const auto left = row(Anchor::LEFT, 0);
    backButton = button(*left, "icon.back");
    titleTextField = left->add<GameTextField>(BitmapTextFormats::MEDIUM_66_WHITE);
    titleTextField->margin().setLeft(20); // Also where there is no way back.

    const auto right = row(Anchor::RIGHT, 15);
    buttonsGroup = right->add<HorizontalGroup>(25, VerticalAlign::CENTER);
    buttonsGroup->setRenderByLayersEnabled(true);
    settingsButton = button(*right, "settings.button");
}

} // namespace game::ui
