#pragma once

#include "display/Display.h"
#include "display/FrameClock.h"

namespace display {

/// Moves the picture up while the soft keyboard covers its lower half, so that the field being edited stays in sight.
/// The game takes no touches from then until shortly after the keyboard has gone.
class SoftKeyboardShift : public platform::Object {
public:
    /// After each shift, in device pixels: where the field's centre was, and where the picture's top edge is now.
    using Handler = platform::Callback<void(double fieldCentre, int offset)>;
    void setHandler(Handler handler) { _handler = std::move(handler); }

protected:
    explicit SoftKeyboardShift(std::shared_ptr<Display> display) : _display(std::move(display)) {}
    void initInstance() override;

private:
    void handleShown();
    void handleHidden();
    void shift();
    void moveTo(double offset);

    std::shared_ptr<Display> _display;
    Handler _handler;
    bool _isShown = false;
    Scheduled _release;
};

} // namespace display
