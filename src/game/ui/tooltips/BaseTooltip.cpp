/*
 * Builds the framed box that derived tooltips fill through content(), and places it by its
 * measured size. Filling must therefore come before setTargetPosition(), which brings the layout
 * up to date and then tries above, below and beside the target. The result is rounded to whole
 * pixels.
 */
#include "game/ui/tooltips/BaseTooltip.h"

#include "game/ui/GameImage.h"
#include "platform/Numbers.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/stage/StageSizeProcessor.h"

#include <cmath>

namespace game::ui {

using toolkit::StageSizeProcessor;

namespace {

constexpr double FRAME_OVERHANG = 6; ///< The shadow; the rim itself stays on the screen.
constexpr double PADDING = 20;

/// Of a difference in whole pixels, rounded down.
int half(double difference) {
    // The shift rounds down for negatives too, where dividing by 2 would go towards zero: -5 gives
    // -3, not -2.
    return platform::toInt(difference) >> 1;
}

} // namespace

void BaseTooltip::createChildren() {
    SimpleGroup::createChildren();
    const auto frame = add<toolkit::ScaleImage>(textureOf("tooltip.bg"));
    frame->fill().center().margin().setTo(-FRAME_OVERHANG);

    _content = add<toolkit::SimpleGroup>();
    _content->center().margin().setTo(PADDING);
}

void BaseTooltip::setTargetPosition(const display::Rectangle& target) {
    updateSize();
    const double stageWidth = StageSizeProcessor::width();
    const double stageHeight = StageSizeProcessor::height();

    double left = target.x + half(target.width - width());
    double top = target.y - height();
    if (top < 0)
        top = target.bottom();
    if (left < 0)
        left = 0;
    else if (left + width() > stageWidth)
        left = stageWidth - width();

    // On a stage 1080 high, a target at y 100 with height 900 and a tooltip 200 high give -100
    // above, then 1000 below. As 1200 exceeds 1080, the tooltip goes beside, with top at 100 + 350
    // = 450.
    if (top + height() > stageHeight) { // Neither above nor below.
        left = target.right();
        if (left + width() > stageWidth)
            left = target.x - width();
        top = target.y + half(target.height - height());
        if (top < 0)
            top = 0;
        else if (top + height() > stageHeight)
            top = stageHeight - height();
    }
    setPosition(std::floor(left + 0.5), std::floor(top + 0.5));
}

} // namespace game::ui
