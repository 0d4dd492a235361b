#include "services/MobilePlatformInfo.h"

#include "corelib/Logger.h"
#include "platform/device/Device.h"

namespace services {

namespace {

struct Kind {
    bool isIOS;
    bool isAndroid;
};

const Kind& kind() {
    static const Kind instance = [] {
        const auto& manufacturer = platform::Device::facts().manufacturer;
        const Kind found = {
            manufacturer.find("iOS") != std::string::npos, manufacturer.find("Android") != std::string::npos};
        if (found.isIOS || found.isAndroid)
            corelib::Logger::logInfo("MobilePlatformInfo",
                std::string("detected platform: ") + (found.isIOS ? "iOS device" : "Android device"));
        return found;
    }();
    return instance;
}

} // namespace

bool MobilePlatformInfo::isIOS() {
    return kind().isIOS;
}
bool MobilePlatformInfo::isAndroid() {
    return kind().isAndroid;
}
bool MobilePlatformInfo::isNetConnected() {
    return platform::Device::isNetworkConnected();
}
bool MobilePlatformInfo::isNetConnectedWithWiFi() {
    return platform::Device::isWifi();
}

} // namespace services
