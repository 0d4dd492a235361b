#include "launcher/preloader/ServerStartupInfo.h"

#include "corelib/StringUtil.h"
#include "launcher/WebHost.h"
#include "platform/formats/NumberText.h"

#include <algorithm>

namespace launcher {

using services::SmartURLLoader;

void ServerStartupInfo::requestTimeToStartup(HoursCallback callback) {
    const auto handleReply = [callback](const std::string&, std::string& reply) {
        if (corelib::StringUtil::trim(reply) == "-1")
            return;
        const int seconds = std::max(0, platform::parseInt(reply));
        callback(seconds / 3600 + 1); // The begun hour counts.
    };
    _loader = platform::create<SmartURLLoader>(SmartURLLoader::CompleteCallback(this, handleReply));
    _loader->load({.url = WebHost::address("/utils/get_time_to_startup.php")});
}

void ServerStartupInfo::destroy() {
    if (_loader)
        _loader->dispose();
}

} // namespace launcher
