/*
 * Lays out a column with the picture and title in a header and the description under it.
 * createChildren() makes these parts empty, showThing() fills them, and derived tooltips append
 * more through column() and addSeparator(). All of these need createChildren() to have run.
 */
#include "game/ui/tooltips/ThingTooltip.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::ui {

using toolkit::HorizontalAlign;
using toolkit::VerticalAlign;

namespace {

constexpr double GAP = 10;
constexpr double ICON_GAP = 15;
constexpr double ICON_WIDTH = 110;
constexpr double WIDTH = 650;

} // namespace

void ThingTooltip::createChildren() {
    BaseTooltip::createChildren();
    _column = content()->add<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);

    const auto header = _column->add<toolkit::HorizontalGroup>(ICON_GAP, VerticalAlign::CENTER);
    // The box keeps its width whatever the picture's, so the title starts at the same place for
    // each thing.
    const auto box = header->add<toolkit::SimpleGroup>();
    box->setWidth(ICON_WIDTH);
    _icon = box->add<RecordImage>("", ICON_WIDTH);
    _icon->center();
    _title = header->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE);
    // 650 - 110 - 15 = 525, which makes the header as wide as the description.
    _title->setWidth(WIDTH - ICON_WIDTH - ICON_GAP);

    _description = _column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    _description->setWidth(WIDTH);
}

void ThingTooltip::showThing(const std::string& iconLink, const std::string& title, const std::string& description) {
    _icon->setLink(iconLink);
    _title->setText(title);
    _description->setText(description);
}

void ThingTooltip::addSeparator() {
    _column->add<toolkit::HScale3Bar>(textureOf("daily_quests.separator"), -1, 1)->fillWidth();
}

} // namespace game::ui
