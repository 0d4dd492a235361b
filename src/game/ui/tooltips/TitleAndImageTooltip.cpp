/*
 * Builds a title bar over a row with the picture and the description, and leaves it to derived
 * classes to fill them through the protected fields. These are null until createChildren() has
 * run.
 */
#include "game/ui/tooltips/TitleAndImageTooltip.h"

#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

using toolkit::VerticalAlign;

namespace {

constexpr double GAP = 10;
constexpr double ICON_BOX = 100;
constexpr double ICON_GAP = 15;
constexpr double ROW_MARGIN = 5;
// With the box and the gap the row comes to 100 + 15 + 485 = 600.
constexpr double TEXT_WIDTH = 485;

} // namespace

void TitleAndImageTooltip::createChildren() {
    BaseTooltip::createChildren();
    const auto column = content()->add<toolkit::VerticalGroup>(GAP);
    title = column->add<TooltipTitle>();

    const auto row = column->add<toolkit::HorizontalGroup>(ICON_GAP, VerticalAlign::CENTER);
    row->margin().setTop(ROW_MARGIN);
    // A box of fixed size holds the text in place whatever the picture's size.
    const auto box = row->add<toolkit::SimpleGroup>();
    box->setSize(ICON_BOX, ICON_BOX);
    iconImage = box->add<toolkit::SmartImage>();
    iconImage->center();
    descriptionField = row->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    descriptionField->setWidth(TEXT_WIDTH);
}

} // namespace game::ui
