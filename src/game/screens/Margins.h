#pragma once

#include "display/Tween.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::screens {

/// Moves a view within its group, which goes on placing it meanwhile.
inline display::Tween& moveMargin(toolkit::SmartDisplayObjectContainer& view, void (toolkit::Borders::*side)(double),
    double from, double to, double seconds, display::Transition transition) {
    auto* margin = &view.margin();
    (margin->*side)(from);
    return display::FrameClock::game()
        .tween(&view, seconds, std::move(transition))
        .animate([from] { return from; }, [margin, side](double pixels) { (margin->*side)(pixels); }, to);
}

} // namespace game::screens
