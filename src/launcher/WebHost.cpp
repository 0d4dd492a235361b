#include "launcher/WebHost.h"

#include "corelib/URLUtil.h"
#include "platform/Application.h"
#include "platform/Random.h"

namespace launcher {

std::string WebHost::address(const std::string& path) {
    return corelib::URLUtil::addVariable(plainAddress(path), "r", std::to_string(platform::Random::number()));
}

std::string WebHost::plainAddress(const std::string& path) {
    return platform::Application::getInstance().descriptor("webHost") + path;
}

} // namespace launcher
