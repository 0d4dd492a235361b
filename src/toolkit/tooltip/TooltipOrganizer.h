#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace toolkit {

/// Shows one tooltip at a time: that of a view that was tapped, or on which a mouse rests. Any touch elsewhere hides
/// it.
class TooltipOrganizer {
public:
    /// How far a finger may stray between press and release, on each axis.
    static double tooltipDragLimit;

    /// The layer must stand on the stage.
    static void init(std::shared_ptr<SmartDisplayObjectContainer> tooltipLayer);

    static void showNewTooltip(SmartDisplayObjectContainer& carrier);
    /// For what is not on the game's stage, such as buttons above it. It stays until it is hidden.
    static void showForeignTooltip(const TooltipSource& tooltip, const display::Rectangle& bounds);
    static void hideCurrentTooltip();
    static void setEnabled(bool isEnabled);

private:
    friend class SmartDisplayObjectContainer;
    static void handleTooltipChanged(SmartDisplayObjectContainer& carrier);
};

} // namespace toolkit
