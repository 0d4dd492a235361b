#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <optional>

namespace toolkit {

/// A row or a column that is laid out inside the very call that changes it, in whole pixels. Everything in it takes its
/// place, also what is invisible or no view of the toolkit; margins, gravity and sizes that fill mean nothing here.
///
/// For views that must know their size at once; none does so far. Take `HorizontalGroup` and `VerticalGroup`, which
/// also follow children that change later.
class OldGroup : public SmartDisplayObjectContainer {
public:
    int gap() const { return _gap; }
    void setGap(int pixels) { _gap = pixels, invalidateDisplayList(); }

    /// Keeps our middle this far from that of the parent; it moves there with each layout.
    void setHorizontalCenter(int offset);
    void setVerticalCenter(int offset);

    void addChildAt(std::shared_ptr<display::DisplayObject> child, int index) override;
    std::shared_ptr<display::DisplayObject> removeChildAt(int index, bool isDisposed = false) override;

    /// Lays out now: for who has changed a child.
    void invalidateDisplayList();

protected:
    enum class Direction { ROW, COLUMN };
    explicit OldGroup(Direction direction) : _direction(direction) {}

    /// Where thinner children go across the line: 0 at its first edge, 1 at the last.
    void setAlignment(double share) { _alignment = share, invalidateDisplayList(); }
    /// Of the line; 0: that of its thickest child.
    void setThickness(int pixels) { _thickness = pixels, invalidateDisplayList(); }

private:
    void followParent();
    void centerInParent();

    const Direction _direction;
    int _gap = 8;
    double _alignment = 0;
    int _thickness = 0;
    std::optional<int> _horizontalCenter;
    std::optional<int> _verticalCenter;
};

} // namespace toolkit
