#include "game/screens/RewardsPlate.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

#include <algorithm>

namespace game::screens {

using toolkit::HorizontalAlign;

namespace {

constexpr double RIM = 14;
constexpr double MARGIN = 20;
constexpr double GAP = 10;
constexpr double STRIP_WIDTH = 820;
constexpr double STRIP_MARGIN = 4;
constexpr double ENDS_MARGIN = 16;
constexpr double LEAST_SCALE = 0.8;

} // namespace

void RewardsPlate::createChildren() {
    SimpleGroup::createChildren();
    const auto background = add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"));
    background->fill();
    background->margin().setTo(-RIM);
    add<ui::GameImage>("rewards.halo")->fill();

    const auto column = add<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->margin().setTo(0, 0, MARGIN, MARGIN);
    _title = column->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_50_WHITE);
    const auto strip = column->add<toolkit::HorizontalScrollableGroup>();
    strip->setWidth(STRIP_WIDTH);
    strip->margin().setTo(STRIP_MARGIN, STRIP_MARGIN, 0, 0);
    strip->setHAlign(HorizontalAlign::CENTER);
    strip->contentPadding().setTo(ENDS_MARGIN, ENDS_MARGIN, 0, 0);
    _row = platform::create<toolkit::HorizontalGroup>(GAP, toolkit::VerticalAlign::CENTER);
    _row->setTouchable(false);
    _row->setRenderByLayersEnabled(true);
    strip->addContentObject(_row);
}

/// One card too many is no reason to drag: all get a little smaller.
void RewardsPlate::addReward(std::shared_ptr<display::DisplayObject> view) {
    _row->addChild(std::move(view));
    _row->setScale(1);
    _row->updateSize();
    const double fitting = (STRIP_WIDTH - 2 * ENDS_MARGIN) / _row->width();
    if (fitting >= LEAST_SCALE)
        _row->setScale(std::min(fitting, 1.0));
}

} // namespace game::screens
