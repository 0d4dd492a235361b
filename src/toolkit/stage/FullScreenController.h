#pragma once

#include "platform/Window.h"

namespace toolkit {

/// Takes the window to the full screen and back, where a build allows it. A phone's window has all of the screen
/// anyway.
class FullScreenController : public platform::Object {
public:
    /// False: the window stays as it is, whatever is asked for.
    static bool allowChangeState;

    static FullScreenController& getInstance();

    bool isFullScreen() const;
    /// With the next press that ends: systems refuse it to who isn't touched.
    void switchToFullScreen();
    void switchToNormal();
    /// Before somebody types: the keyboard of a device has no place above a full screen.
    void checkKeyboard() { switchToNormal(); }

protected:
    FullScreenController() = default;

private:
    void handleRelease();
};

} // namespace toolkit
