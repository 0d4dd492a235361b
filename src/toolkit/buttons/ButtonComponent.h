#pragma once

#include "display/TouchEvent.h"
#include "toolkit/component/groups/Group.h"

#include <functional>
#include <optional>

namespace toolkit {

/// The base of all that can be tapped. It is the target of touches itself: its children never are. A finger may stray a
/// little before the press is lost, and gets it back when it returns.
class ButtonComponent : public Group {
public:
    /// Bubbles: whoever holds the button may listen in its place.
    static constexpr std::string_view TRIGGERED = "triggered";

    // For all buttons; the game sets them at its start.
    static double maxDragDist;
    static std::function<void(const std::string& key)> playSoundCallback;
    static std::string defaultSoundKeyWhenDown;
    static std::string defaultSoundKeyWhenDisabled;

    std::string customSoundKeyWhenTriggered;

    bool enabled() const { return _isEnabled; }
    virtual void setEnabled(bool isEnabled);

    /// What can be hit, in our own coordinates; without it all of our size.
    void setHitArea(const display::Rectangle& area) { _hitArea = area; }

    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;
    display::Rectangle bounds(const display::DisplayObject* target) const override;
    display::Rectangle touchArea() const override { return _hitArea.value_or(Group::touchArea()); }

protected:
    ButtonComponent() = default;
    void initInstance() override;

    bool isOver() const { return _isOver; }
    bool isPressed() const { return _isPressed; }
    virtual bool checkEnabled() const { return _isEnabled; }

    virtual void handleOver() { _isOver = true; }
    virtual void handleOut() { _isOver = false; }
    virtual void handleDown(display::Point onStage);
    virtual void handleUp() { _isPressed = false; }
    virtual void handleTriggered();
    virtual void dispatchRequiredEvent() { dispatchEventWith(TRIGGERED, true); }
    static void playSound(const std::string& key);

private:
    void handleTouch(display::TouchEvent& event);
    void handleMoved(display::Point onStage);
    void release();

    bool _isEnabled = true;
    bool _isOver = false;
    bool _isPressed = false;
    std::optional<display::Rectangle> _hitArea;
    display::Rectangle _pressBounds; ///< On the stage, when the finger came down,
    display::Rectangle _dragBounds;  ///< and how far it may stray.
};

} // namespace toolkit
