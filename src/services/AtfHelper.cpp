#include "services/AtfHelper.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "platform/device/Device.h"
#include "platform/formats/NumberText.h"

#include <algorithm>

namespace services {

AtfHelper& AtfHelper::getInstance() {
    static AtfHelper instance;
    return instance;
}

AtfHelper::AtfHelper() {
    const auto& device = platform::Device::facts();
    _isIOS = device.manufacturer.find("iOS") != std::string::npos;
    _isAndroid = device.manufacturer.find("Android") != std::string::npos;
    _isDesktop = !_isIOS && !_isAndroid && device.playerType == "Desktop";
    _compressionFormat = _isIOS ? "pvrtc" : _isAndroid ? "etc1" : "dxt";
    corelib::DebugCommand::registerBooleanCallback("atf", [](bool isOn) { getInstance().setCanUseAtfTextures(isOn); });
}

void AtfHelper::detectFormatByOpenGlVersion(const std::string& openGlVersion) {
    constexpr int ETC2_MIN_OPEN_GL_MAJOR = 3;
    corelib::Logger::logInfo("AtfHelper", "detect compression format by open gl version: " + openGlVersion);
    if (platform::parseInt(openGlVersion) >= ETC2_MIN_OPEN_GL_MAJOR)
        _compressionFormat = "etc2";
}

std::string AtfHelper::modifyResourcePathForCurrentPlatform(const std::string& originPath) const {
    const auto replaceEnd = [&](std::string_view ending, const std::string& replacement) {
        return originPath.substr(0, originPath.size() - ending.size()) + "." + _compressionFormat + replacement;
    };
    if (!_canUseAtfTextures)
        return originPath;
    if (originPath.ends_with("atlas.png"))
        return replaceEnd(".png", ".atf");
    if (originPath.ends_with(".zip"))
        return replaceEnd(".zip", ".zip");
    return originPath;
}

std::string AtfHelper::modifyUrl(const std::string& originUrl) const {
    const size_t end = std::min(originUrl.find('?'), originUrl.size());
    return modifyResourcePathForCurrentPlatform(originUrl.substr(0, end)) + originUrl.substr(end);
}

} // namespace services
