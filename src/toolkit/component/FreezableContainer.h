#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

namespace toolkit {

/// Holds one view and can freeze it: then a still picture of it is drawn, which grows and fades as one.
class FreezableContainer : public SimpleGroup {
public:
    double frozenContentScale() const { return _frozenContentScale; }
    /// About the middle; the size stays, and so does the layout round us.
    void setFrozenContentScale(double scale) { set(_frozenContentScale, scale); }

    void freeze();
    void unfreeze();
    bool isFrozen() const { return _isFrozen; }
    /// Disposes the former one.
    void setContentObject(std::shared_ptr<SmartDisplayObjectContainer> content);

    /// A frozen view can't be used.
    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;
    void render(display::Painter& painter) override;

protected:
    FreezableContainer() = default;

private:
    std::shared_ptr<SmartDisplayObjectContainer> _content;
    double _frozenContentScale = 1;
    bool _isFrozen = false;
};

} // namespace toolkit
