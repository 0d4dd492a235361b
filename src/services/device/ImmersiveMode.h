#pragma once

#include <memory>

namespace platform {
class Window;
}

namespace services {

/// Lets the game fill the screen of a phone, without the system's bars. Windows on a desk stay as they are.
class ImmersiveMode {
public:
    static void initialize(const std::shared_ptr<platform::Window>& stage);
};

} // namespace services
