#include "services/Configuration.h"

#include <cstdint>
#include <cstdlib>

/// Any document gives values that can be read, and a port is one.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    auto& configuration = services::Configuration::getInstance();
    if (configuration.processConfig({reinterpret_cast<const char*>(data), size})) {
        configuration.init();
        const std::string all = configuration.locale() + configuration.internetTestUrl() + configuration.manifestUrl() +
                                configuration.minimalVersion() + configuration.staticPath();
        if (configuration.serverPort() > 65'535 || all.size() > 100 * size + 1'000)
            std::abort();
    }
    services::Configuration::destroyInstance();
    return 0;
}
