#pragma once

#include "display/Geometry.h"
#include "toolkit/display/Borders.h"

namespace toolkit {

using display::isSet;
using display::UNSET;

/// How an axis of a view gets its size.
enum class SizeType {
    PIXELS, ///< It was set.
    WRAP,   ///< That of the content.
    FILL,   ///< The share of space that the parent offers, less the margins.
};

/// Where the parent's layout puts a view that has room. NONE: as the layout does with all.
enum class HorizontalAlign { NONE, LEFT, CENTER, RIGHT };
enum class VerticalAlign { NONE, TOP, CENTER, BOTTOM };

/// Both at once.
enum class Anchor { TOP_LEFT, TOP, TOP_RIGHT, LEFT, CENTER, RIGHT, BOTTOM_LEFT, BOTTOM, BOTTOM_RIGHT };

/// Margins by name: `{.right = 20, .bottom = 32}`.
struct Gaps {
    double left = 0;
    double right = 0;
    double top = 0;
    double bottom = 0;
};

/// A width and a height, each NaN while unset.
struct Size {
    double width = UNSET;
    double height = UNSET;

    /// One axis is enough.
    bool isSet() const { return display::isSet(width) || display::isSet(height); }
    /// The edges belong to it. Nothing lies in a size with an unset axis.
    bool contains(display::Point p) const { return p.x >= 0 && p.x <= width && p.y >= 0 && p.y <= height; }
};

/// What a view knows of its size, in its own unscaled pixels.
struct SizeComponent {
    SizeType widthType = SizeType::WRAP;
    SizeType heightType = SizeType::WRAP;
    HorizontalAlign horizontalGravity = HorizontalAlign::NONE;
    VerticalAlign verticalGravity = VerticalAlign::NONE;
    Borders margin;
    Size measured; ///< That of the content.
    Size final;    ///< After the layout; counts from the end of construction on.
    bool isInited = false;

    void completeInit() {
        final = measured;
        isInited = true;
    }
    bool isSizeSet() const { return (isInited && final.isSet()) || measured.isSet(); }
    double width() const { return isInited && isSet(final.width) ? final.width : measured.width; }
    double height() const { return isInited && isSet(final.height) ? final.height : measured.height; }
    bool contains(display::Point p) const { return (isInited ? final : measured).contains(p); }
};

} // namespace toolkit
