#pragma once

namespace console {

/// Keeps the debug console out of players' way: nine taps on the left and right edges of the screen, in the right
/// order, bring up the button that opens it. Works above the running game, whatever that does.
class MobileConsoleController {
public:
    /// Watches the taps on the present display's window from now on.
    static void init();
};

} // namespace console
