#pragma once

#include "display/TouchEvent.h"

#include <vector>

namespace display {

class Stage;

/// Turns the moves of the one finger, or of the mouse, into touches on a stage. They wait for the next frame.
class TouchProcessor {
public:
    explicit TouchProcessor(Stage& stage) : _stage(stage) {}

    /// In the stage's coordinates. A hover that is sent while a finger is down takes the touch away from the control on
    /// which it began: `add(TouchPhase::HOVER, {})` ends a press without a tap.
    void add(TouchPhase phase, Point position);
    /// Raises the events of all that waits.
    void process();
    /// Interrupts the running touch and forgets what waits.
    void cancel();

    /// Where the pointer was last, without any event.
    Point lastPosition() const { return _lastPosition; }
    bool isDown() const { return _isDown; }

private:
    struct Step {
        TouchPhase phase;
        Point position;
    };

    void process(const Step& step);
    void begin(const Step& step);
    void dispatch();

    Stage& _stage;
    std::vector<Step> _steps;
    std::shared_ptr<Touch> _touch;
    Point _lastPosition;
    bool _isDown = false;
};

} // namespace display
