#pragma once

#include "platform/Callback.h"

#include <memory>

namespace platform {
class Window;
}

namespace corelib {

/// Where everybody finds the window, and hears that the application went to the background or came back. Lives as long
/// as the process.
class StageProvider {
public:
    using ActivationCallback = platform::Callback<void()>;

    static void init(std::shared_ptr<platform::Window> stage);

    /// Null before `init`.
    static const std::shared_ptr<platform::Window>& stage();
    static bool isActive();

    /// The same callback is held once.
    static void addCallbackForActivate(const ActivationCallback& callback);
    static void removeCallbackForActivate(const ActivationCallback& callback);
    static void addCallbackForDeactivate(const ActivationCallback& callback);
    static void removeCallbackForDeactivate(const ActivationCallback& callback);

    /// One full turn through the background, so that what was registered lately gets into the active state.
    static void reactivate();
};

} // namespace corelib
