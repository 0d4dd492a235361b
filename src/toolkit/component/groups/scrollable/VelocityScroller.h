#pragma once

#include "corelib/MouseWheelController.h"
#include "display/TouchEvent.h"
#include "toolkit/component/groups/scrollable/VelocityTracker.h"

namespace toolkit {

class BaseScrollableGroup;
enum class ScrollAxis;

/// Moves the content of a scrollable group under the finger, lets it run on when the finger leaves, and steps it by
/// mouse wheel and arrows. The group owns it.
class VelocityScroller : public platform::Object, public corelib::IMouseWheelListener {
public:
    /// Stops whatever moves.
    void reset();
    /// An arrow was pressed: up is toward the start of the content.
    void upButtonTriggered();
    void downButtonTriggered();
    void handleWheel(int delta) override;

protected:
    VelocityScroller(BaseScrollableGroup& group, ScrollAxis axis) : _group(group), _axis(axis) {}
    void initInstance() override;
    void destroy() override;

private:
    void handleTouch(display::TouchEvent& event);
    void beginDrag(double position);
    void drag(double position);
    bool endDrag();
    void scroll(double delta);

    void fling(double velocity);
    void animateDelta(double delta);
    void advanceTime(double seconds);
    void stop();

    double currentVelocity() const { return _currentVelocity; }
    void setCurrentVelocity(double velocity) { _currentVelocity = velocity; }
    double wheelAnimationDelta() const { return _wheelAnimationDelta; }
    void setWheelAnimationDelta(double delta);

    BaseScrollableGroup& _group;
    const ScrollAxis _axis;
    VelocityTracker _velocityTracker;
    double _lastPosition = 0;
    double _accumulatedDragDelta = 0; ///< Before scrolling has started.
    bool _isDragging = false;         ///< The finger came down on the group and is still there.
    bool _isScrolling = false;        ///< It has moved far enough to mean it.
    bool _isMouseOver = false;
    double _lastStep = 0;            ///< What the content moved by itself in the last frame.
    double _currentVelocity = 0;     ///< Pixels a second, after the finger has left.
    double _wheelTargetDelta = 0;    ///< What the running step of wheel or arrow moves in all,
    double _wheelAnimationDelta = 0; ///< and what of it is done.
};

} // namespace toolkit
