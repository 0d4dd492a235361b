#pragma once

#include <string>

namespace launcher {

/// The application among its versions and in the store.
class ApplicationUtils {
public:
    static constexpr int STORE_PAGE_DELAY_MS = 5000;

    /// "*.*.*" lets everybody in.
    static bool isCurrentVersionActual(const std::string& currentVersion, const std::string& minimalVersion);

    /// The delay leaves time to read why.
    static void openApplicationPageInStore(int delayMS = STORE_PAGE_DELAY_MS);
    static void rateApplicationInStore();
};

} // namespace launcher
