#include "services/device/ImmersiveMode.h"

#include "corelib/Logger.h"
#include "platform/Window.h"
#include "platform/device/Device.h"

namespace services {

void ImmersiveMode::initialize(const std::shared_ptr<platform::Window>& stage) {
    if (platform::Device::facts().playerType == "Desktop")
        return;
    const auto source = corelib::LogSource::ofClass<ImmersiveMode>();
    corelib::Logger::logInfo(source, "Enable immersive mode");
    stage->setFullScreen(true);
    const auto log = [window = stage.get(), source](platform::Event& event) {
        corelib::Logger::logInfo(source, event.type(), window->width(), window->height());
    };
    stage->addEventListener(platform::Window::FOCUS_IN, log);
    stage->addEventListener(platform::Window::FOCUS_OUT, log);
}

} // namespace services
