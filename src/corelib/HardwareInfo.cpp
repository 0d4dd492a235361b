#include "corelib/HardwareInfo.h"

#include "platform/device/Device.h"

namespace corelib {

Properties& HardwareInfo::getHardwareInfo() {
    static Properties info = [] {
        const auto& device = platform::Device::facts();
        return Properties{
            {"cpuArchitecture", device.cpuArchitecture},
            {"isDebugger", device.isDebugger},
            {"language", device.language},
            {"manufacturer", device.manufacturer},
            {"os", device.os},
            {"playerType", device.playerType},
            {"screenDPI", device.screenDpi},
            {"screenResolutionX", device.screenWidth},
            {"screenResolutionY", device.screenHeight},
            {"touchscreenType", device.touchscreenType},
            {"version", device.version},
        };
    }();
    return info;
}

} // namespace corelib
