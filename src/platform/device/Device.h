#pragma once

#include <cstdint>
#include <string>

namespace platform {

/// Facts of the device; here they play the phone.
struct DeviceFacts {
    std::string cpuArchitecture;
    bool isDebugger = false;
    std::string language; ///< Two letters.
    std::string manufacturer;
    std::string os;
    std::string playerType;
    double screenDpi = 72;
    int screenWidth = 0;
    int screenHeight = 0;
    std::string touchscreenType;
    std::string version; ///< Of the runtime.
};

class Device {
public:
    /// Collected once.
    static const DeviceFacts& facts();
    /// What the player chose in the system, for tests and trying out.
    static void setLanguage(std::string language);

    /// Both are true when the system can't tell.
    static bool isNetworkConnected();
    static bool isWifi();
    static void setWifi(bool isWifi);

    /// Bytes that the client holds, and that its process takes.
    static int64_t applicationMemory();
    static int64_t processMemory();
    /// What was freed need not stay with the process.
    static void giveBackFreeMemory();
};

} // namespace platform
