#pragma once

#include "platform/Object.h"

#include <memory>

namespace platform {
class Window;
}

namespace corelib {

class IMouseWheelListener {
public:
    /// Takes itself out of the list.
    virtual ~IMouseWheelListener();
    /// Positive when the wheel turns away from the player.
    virtual void handleWheel(int delta) = 0;
};

/// Hands the steps of the mouse wheel to whoever scrolls. Builds for desks start it before the game's views exist; on a
/// phone it is never started and all calls do nothing.
class MouseWheelController {
public:
    static void init(const std::shared_ptr<platform::Window>& stage);
    /// Each listener once, in the order of coming.
    static void registerListener(IMouseWheelListener* listener);
    static void unregisterListener(IMouseWheelListener* listener);
};

} // namespace corelib
