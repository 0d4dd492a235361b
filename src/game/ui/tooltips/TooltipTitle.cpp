/*
 * Draws a title bar of fixed height, with a background stretched over it and the text centred on
 * top. The setters need the text field, so they must come after createChildren().
 */
#include "game/ui/tooltips/TooltipTitle.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::ui {

namespace {

constexpr double HEIGHT = 64;

} // namespace

void TooltipTitle::initInstance() {
    SimpleGroup::initInstance();
    setHeight(HEIGHT);
}

void TooltipTitle::createChildren() {
    SimpleGroup::createChildren();
    fillWidth();
    add<toolkit::ScaleImage>(textureOf("tooltip_description_bg"))->fill();
    _textField = add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE);
    _textField->center();
}

} // namespace game::ui
