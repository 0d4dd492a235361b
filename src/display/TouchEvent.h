#pragma once

#include "display/Geometry.h"
#include "platform/Events.h"

#include <memory>
#include <vector>

namespace display {

class DisplayObject;

enum class TouchPhase {
    BEGAN,
    MOVED,
    ENDED,       ///< The finger was lifted: a tap, perhaps.
    INTERRUPTED, ///< Nobody has lifted it: a window has opened or another finger plays, say. Always cancelled, too.
    HOVER
};

/// What a finger or the mouse does, from its press to its end, or while the mouse hovers. The next press or hover is
/// another touch.
class Touch {
public:
    TouchPhase phase = TouchPhase::HOVER;
    /// On the stage.
    Point position;
    /// Somebody has used it up: buttons let go of it without being triggered. All listeners see the mark.
    bool isCancelled = false;

    Point positionIn(const DisplayObject& space) const;
    /// What lay under it when it began, whatever happened to that since; for a hover, what lies under it now.
    std::shared_ptr<DisplayObject> target() const;
    /// The target is this object or was below it.
    bool involves(const DisplayObject& object) const;

private:
    friend class TouchProcessor;

    std::vector<std::weak_ptr<DisplayObject>> _road; // From the target to the stage.
};

/// Goes to the touch's target and up to the stage.
class TouchEvent : public platform::Event {
public:
    static constexpr std::string_view TOUCH = "touch";
    /// At the stage alone, before the target hears of it: for who may take the touch away.
    static constexpr std::string_view BEFORE_TOUCH = "beforeTouch";

    explicit TouchEvent(std::shared_ptr<Touch> touch, std::string_view type = TOUCH)
        : Event(type, type == TOUCH), _touch(std::move(touch)) {}

    Touch& touch() const { return *_touch; }
    /// The touch if it is on this object or something in it. Null: it has left, and a hover ends.
    Touch* touchOn(const DisplayObject& object) const { return _touch->involves(object) ? _touch.get() : nullptr; }

private:
    std::shared_ptr<Touch> _touch;
};

} // namespace display
