#pragma once

#include "display/Geometry.h"

#include <functional>
#include <utility>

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

/// Space kept on each side: outside a view as its margin, inside a group as its padding.
class Borders {
public:
    Borders(double left = 0, double right = 0, double top = 0, double bottom = 0)
        : _left(left), _right(right), _top(top), _bottom(bottom) {}

    double left() const { return _left; }
    double right() const { return _right; }
    double top() const { return _top; }
    double bottom() const { return _bottom; }
    double horizontal() const { return _left + _right; }
    double vertical() const { return _top + _bottom; }

    void setLeft(double pixels) { set(_left, pixels); }
    void setRight(double pixels) { set(_right, pixels); }
    void setTop(double pixels) { set(_top, pixels); }
    void setBottom(double pixels) { set(_bottom, pixels); }
    /// Tells of the change even if there is none.
    void setTo(double left, double right, double top, double bottom) {
        _left = left, _right = right, _top = top, _bottom = bottom;
        notify();
    }
    void setTo(double all) { setTo(all, all, all, all); }

    void setUpdateCallback(std::function<void()> callback) { _updateCallback = std::move(callback); }

private:
    void set(double& side, double pixels) {
        if (std::exchange(side, pixels) != pixels)
            notify();
    }
    void notify() const {
        if (_updateCallback)
            _updateCallback();
    }

    double _left;
    double _right;
    double _top;
    double _bottom;
    std::function<void()> _updateCallback;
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
