#pragma once

namespace services {

class MobilePlatformInfo {
public:
    static bool isIOS();
    static bool isAndroid();
    /// Both are true when the system can't tell.
    static bool isNetConnected();
    static bool isNetConnectedWithWiFi();
};

} // namespace services
