#pragma once

#include "corelib/Properties.h"

namespace corelib {

/// What is known of the device, for reports. Collected once; others add to it (the GPU's version and driver).
class HardwareInfo {
public:
    static Properties& getHardwareInfo();
};

} // namespace corelib
