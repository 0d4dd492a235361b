#include "game/ui/offers/TilesStrip.h"

namespace game::ui {

namespace {

constexpr double GAP = 20;

} // namespace

void TilesStrip::createChildren() {
    HorizontalScrollableGroup::createChildren();
    fill();
    setHAlign(toolkit::HorizontalAlign::CENTER);
    setVAlign(toolkit::VerticalAlign::CENTER);
    contentPadding().setTo(_leftMargin, _rightMargin, 0, 0);
    _row = platform::create<toolkit::HorizontalGroup>(GAP);
    addContentObject(_row);
}

} // namespace game::ui
